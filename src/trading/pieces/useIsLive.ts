import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { TradingHubKey } from '../model/tradingHub';

/** Whether the prices of an instrument are live. */
export function useIsLive(): (symbol: string) => boolean {
  const hub = useService(TradingHubKey);
  const { state } = useValue(hub.connection);
  const live = useValue(hub.live);
  return (symbol) => state === 'connected' && live.has(symbol);
}
