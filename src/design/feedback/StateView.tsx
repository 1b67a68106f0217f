import { type ReactNode, useEffect } from 'react';
import { AppException } from '../../core/failures';
import type { CustomState } from '../../core/state/customState';
import { Loader } from '../controls/Loader';
import { ErrorView } from './ErrorView';
import { toasts } from './toasts';
import { useRecovery } from './useRecovery';

interface Props<Data> {
  readonly state: CustomState<Data>;
  /** Skeletons in the shape of the content. */
  readonly loading?: ReactNode;
  readonly empty?: ReactNode;
  /** For content that the address names, which may not exist. */
  readonly missing?: ReactNode;
  readonly onRetry?: (() => unknown) | undefined;
  readonly children: (data: Data) => ReactNode;
}

/** Renders the four states of a screen. If a refresh fails, the data stays, and a toast shows the error if the user has started the refresh. */
export function StateView<Data>({ state, loading, empty, missing, onRetry, children }: Props<Data>) {
  const { data } = state;
  const isStale = state.error !== undefined && data !== undefined;
  useEffect(() => {
    if (isStale && !state.isBackground) toasts.fail(state.error);
  }, [state, isStale]);
  useRecovery(isStale, onRetry);

  return state.when<ReactNode>({
    // Keeps showing existing data during a refresh.
    loading: () => (data === undefined ? (loading ?? <Loader />) : children(data)),
    empty: () => empty ?? null,
    data: children,
    error: (failure) => {
      const isMissing = failure instanceof AppException && failure.isMissing;
      return isMissing && missing !== undefined ? missing : <ErrorView failure={failure} onRetry={onRetry} />;
    },
  });
}
