import { useValue } from '../../core/state/useHolder';
import type { TradingHub } from '../model/tradingHub';

/** Whether the prices of an instrument are live. */
export function useIsLive(hub: Pick<TradingHub, 'connection' | 'withheld'>): (symbol: string) => boolean {
  const { state } = useValue(hub.connection);
  const { quotes } = useValue(hub.withheld);
  return (symbol) => state === 'connected' && !quotes.has(symbol);
}
