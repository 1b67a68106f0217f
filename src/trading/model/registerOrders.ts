import type { Container } from '../../core/container';
import { Loggers } from '../../core/logging/loggers';
import { NamedStores } from '../../backend/storage/namedStores';
import { TradingHubKey } from './tradingHub';
import { QuoteBook } from './quoteBook';
import { HistoryStore } from './historyStore';
import { OrdersStore } from './ordersStore';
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
