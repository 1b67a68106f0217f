import { useEffect, useEffectEvent } from 'react';
import { defer, exhaustMap, filter, merge, repeat, timer } from 'rxjs';
import { jitter } from '../../core/async/jitter';
import { linear } from '../../core/async/retry';
import { brokerReturns, wakeUps } from '../../core/async/wakeUps';

/** After longer and longer pauses. */
const nowAndThen = defer(() => {
  const pauses = linear(10_000, 20_000);
  return defer(() => timer(jitter(pauses.next().value))).pipe(
    repeat(),
    filter(() => !document.hidden),
  );
});

/**
 * While `hasFailed`, retries when the network returns. Nothing tells when a broker responds properly again, so after a failure
 * that may pass, it also retries now and then and when the page becomes visible.
 */
export function useRecovery(hasFailed: boolean, retry: (() => unknown) | undefined, isTransient = false): void {
  const repeat = useEffectEvent(async () => retry?.());
  useEffect(() => {
    if (!hasFailed) return;
    const moments = isTransient ? merge(wakeUps, nowAndThen) : brokerReturns;
    const subscription = moments.pipe(exhaustMap(() => repeat().catch(() => undefined))).subscribe();
    return () => subscription.unsubscribe();
  }, [hasFailed, isTransient]);
}
