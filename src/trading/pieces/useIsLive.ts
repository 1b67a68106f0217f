import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { TradingHubKey } from '../model/tradingHub';

/** Whether the prices of an instrument are live. */
export function useIsLive(): (symbol: string) => boolean {
  const live = useValue(useService(TradingHubKey).live);
  return (symbol) => live.has(symbol);
}
