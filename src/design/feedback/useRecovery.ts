import { useContext, useEffect, useEffectEvent } from 'react';
import { NetworkReturns } from './networkReturns';

/** While `hasFailed`, retries when the network returns. */
export function useRecovery(hasFailed: boolean, retry: (() => unknown) | undefined): void {
  const returns = useContext(NetworkReturns);
  const repeat = useEffectEvent(() => void retry?.());
  useEffect(() => {
    if (!hasFailed) return;
    const subscription = returns.subscribe(() => repeat());
    return () => subscription.unsubscribe();
  }, [hasFailed, returns]);
}
