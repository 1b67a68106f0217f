import type { Container } from '../../app/core/container';
import { Loggers } from '../../app/core/logging/loggers';
import { NamedStores } from '../../backend/storage/namedStores';
import { TradingHubKey } from '../hub/tradingHub';
import { QuoteBook } from '../instruments/quoteBook';
import { HistoryStore } from '../portfolio/historyStore';
import { OrdersStore } from '../portfolio/ordersStore';
import { OneTap } from './oneTap';
import { OrderActions } from './orderActions';

export function registerUser(container: Container): void {
  container.asyncSingleton(OneTap, async () => {
    const oneTap = new OneTap(container.get(NamedStores).open('One_tap'), container.get(Loggers).get('flowTrading'));
    await oneTap.load();
    return oneTap;
  });
  container.singleton(
    OrderActions,
    () =>
      new OrderActions({
        hub: container.get(TradingHubKey),
        orders: container.get(OrdersStore),
        history: container.get(HistoryStore),
        quotes: container.get(QuoteBook),
        log: container.get(Loggers).get('flowTrading'),
      }),
  );
}
