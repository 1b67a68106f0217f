import { HistoryStore } from '../trading/model/historyStore';
import { OrderActions } from '../trading/model/orderActions';
import { OrdersStore } from '../trading/model/ordersStore';
import type { QuoteBook } from '../trading/model/quotes/quoteBook';
import type { FakeTradingHub } from './fakeTradingHub';
import { silentLog as silent } from './silentLog';
import { testSymbols } from './testSymbols';

/** Orders of an account with a fake hub. */
export function testOrders(hub: FakeTradingHub, quotes: Pick<QuoteBook, 'read'>) {
  const orders = new OrdersStore({
    hub,
    profits: { take: () => undefined },
    ordersPeriod: async () => 500,
    symbols: testSymbols(),
    log: silent,
  });
  const history = new HistoryStore(hub, silent);
  return { orders, actions: new OrderActions({ hub, orders, history, quotes, log: silent, wait: async () => undefined }) };
}
