import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppException } from '../../core/failures';
import type { CustomState } from '../../core/state/customState';
import { LateNote } from '../controls/LateNote';
import { Loader } from '../controls/Loader';
import { ErrorView } from './ErrorView';
import { toasts } from './toasts';
import { useRecovery } from './useRecovery';

interface Props<Data> {
  readonly state: CustomState<Data>;
  /** Skeletons in the shape of the content. */
  readonly loading?: ReactNode;
  /** While there are no data. A list without entries is data: `children` shows that. */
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
  const [earlier] = useState(error);
  const reported = useRef<AppException>(undefined);
  /** A retry of the app itself is not reported. */
  const isOwnRetry = useRef(false);
  const recover = async (): Promise<void> => {
    isOwnRetry.current = true;
    await onRetry?.();
    // When the result has been rendered.
    setTimeout(() => {
      isOwnRetry.current = false;
    });
  };
  const report = useEffectEvent(() => {
    if (isStale && !state.isLoading && !state.isBackground && !isOwnRetry.current) reported.current = toasts.fail(error);
    else if (state.status === 'data') toasts.settle(reported.current);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new state is reported
  useEffect(report, [state]);
  useRecovery(isStale, recover, error instanceof AppException && error.isTransient);

  const renderError = (failure: unknown): ReactNode => {
    const isMissing = failure instanceof AppException && failure.isMissing;
    return isMissing && missing !== undefined ? missing : <ErrorView failure={failure} onRetry={onRetry} />;
  };

  return state.when<ReactNode>({
    // Keeps showing existing data, or the failure, during a refresh. That of an earlier visit says nothing about this one.
    loading: () => {
      if (data !== undefined) return children(data);
      if (error !== undefined && error !== earlier) return renderError(error);
      return (
        <>
          <LateNote />
          {loading ?? <Loader />}
        </>
      );
    },
    empty: () => empty ?? null,
    data: children,
    error: renderError,
  });
}
