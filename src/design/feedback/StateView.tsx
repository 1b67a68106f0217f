import { type ReactNode, useEffect } from 'react';
import { AppException } from '../../core/failures';
import type { CustomState } from '../../core/state/customState';
import { Loader } from '../controls/Loader';
import { ErrorView } from './ErrorView';
import { toasts } from './toasts';

interface Props<Data> {
  readonly state: CustomState<Data>;
  /** The shape of what comes, in skeletons. */
  readonly loading?: ReactNode;
  readonly empty?: ReactNode;
  /** For one thing that the address names: it may not exist. */
  readonly missing?: ReactNode;
  readonly onRetry?: (() => unknown) | undefined;
  readonly children: (data: Data) => ReactNode;
}

/** The four faces of a screen. A failure with data on screen leaves the data and says itself in a toast. */
export function StateView<Data>({ state, loading, empty, missing, onRetry, children }: Props<Data>) {
  const { data } = state;
  useEffect(() => {
    if (state.error !== undefined && state.data !== undefined) toasts.fail(state.error);
  }, [state]);

  return state.when<ReactNode>({
    // What the person sees stays there while it is fetched anew.
    loading: () => (data === undefined ? (loading ?? <Loader />) : children(data)),
    empty: () => empty ?? null,
    data: children,
    error: (failure) => {
      const isMissing = failure instanceof AppException && failure.isMissing;
      return isMissing && missing !== undefined ? missing : <ErrorView failure={failure} onRetry={onRetry} />;
    },
  });
}
