import type { Container } from '../../app/core/container';
import { Loggers } from '../../app/core/logging/loggers';
import { TradingHubKey } from '../hub/tradingHub';
import { HistoryStore } from '../portfolio/historyStore';
import { OrdersStore } from '../portfolio/ordersStore';
import { OrderActions } from './orderActions';

export function registerUser(container: Container): void {
  container.singleton(
    OrderActions,
    () =>
      new OrderActions({
        hub: container.get(TradingHubKey),
        orders: container.get(OrdersStore),
        history: container.get(HistoryStore),
        log: container.get(Loggers).get('flowTrading'),
      }),
  );
}
