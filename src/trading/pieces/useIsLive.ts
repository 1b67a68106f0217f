import { useValue } from '../../core/state/useHolder';
import type { TradingHub } from '../model/tradingHub';

/** Whether the prices of an instrument are live. */
export function useIsLive(hub: Pick<TradingHub, 'connection' | 'live'>): (symbol: string) => boolean {
  const { state } = useValue(hub.connection);
  const live = useValue(hub.live);
  return (symbol) => state === 'connected' && live.has(symbol);
}
