import { useContext, useEffect, useEffectEvent } from 'react';
import { exhaustMap, filter, interval, merge } from 'rxjs';
import { wakeUps } from '../../core/async/wakeUps';
import { NetworkReturns } from './networkReturns';

const pause = 10_000;

const nowAndThen = merge(wakeUps, interval(pause).pipe(filter(() => !document.hidden)));

/**
 * While `hasFailed`, retries when the network returns. Nothing tells when a broker responds properly again, so after a failure
 * that may pass, it also retries now and then and when the page becomes visible.
 */
export function useRecovery(hasFailed: boolean, retry: (() => unknown) | undefined, isPassing = false): void {
  const returns = useContext(NetworkReturns);
  const repeat = useEffectEvent(async () => retry?.());
  useEffect(() => {
    if (!hasFailed) return;
    const moments = isPassing ? merge(returns, nowAndThen) : returns;
    const subscription = moments.pipe(exhaustMap(() => repeat().catch(() => undefined))).subscribe();
    return () => subscription.unsubscribe();
  }, [hasFailed, isPassing, returns]);
}
