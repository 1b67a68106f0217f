import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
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
  const { data, error } = state;
  const isStale = error !== undefined && data !== undefined;
  /** Set while the app retries by itself: the failure stays on screen, and is not reported again. */
  const [known, setKnown] = useState<unknown>();
  const recover = async (): Promise<void> => {
    setKnown(error);
    try {
      await onRetry?.();
    } finally {
      // When the result has been rendered.
      setTimeout(() => setKnown(undefined));
    }
  };
  const report = useEffectEvent(() => {
    if (isStale && !state.isBackground && known === undefined) toasts.fail(error);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new state is reported
  useEffect(report, [state]);
  useRecovery(isStale, recover, error instanceof AppException && error.isPassing);

  const renderError = (failure: unknown): ReactNode => {
    const isMissing = failure instanceof AppException && failure.isMissing;
    return isMissing && missing !== undefined ? missing : <ErrorView failure={failure} onRetry={onRetry} onRecover={recover} />;
  };

  return state.when<ReactNode>({
    // Keeps showing existing data during a refresh.
    loading: () => {
      if (data !== undefined) return children(data);
      return known === undefined ? (loading ?? <Loader />) : renderError(known);
    },
    empty: () => empty ?? null,
    data: children,
    error: renderError,
  });
}
