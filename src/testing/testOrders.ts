import { BehaviorSubject } from 'rxjs';
import { vi } from 'vitest';
import type { AccountFigures } from '../accounts/model/account';
import { MemoryTables } from '../backend/storage/memoryTables';
import { NamedStores } from '../backend/storage/namedStores';
import { HistoryStore } from '../trading/model/historyStore';
import { OrderActions, type OrderReport } from '../trading/model/orderActions';
import { OrderJournal } from '../trading/model/orderJournal';
import { OrdersStore } from '../trading/model/ordersStore';
import type { QuoteBook } from '../trading/model/quotes/quoteBook';
import type { FakeTradingHub } from './fakeTradingHub';
import { silentLog as silent } from './silentLog';
import { testSymbols } from './testSymbols';

/** Orders of an account with a fake hub. */
export function testOrders(hub: FakeTradingHub, quotes: Pick<QuoteBook, 'read'>, tables = new MemoryTables()) {
  const orders = new OrdersStore({
    accounts: { figures: () => new BehaviorSubject<AccountFigures | undefined>(undefined) },
    hub,
    profits: { take: () => undefined },
    ordersPeriod: async () => 500,
    symbols: testSymbols(),
    log: silent,
  });
  const history = new HistoryStore(hub, silent);
  const journal = new OrderJournal({ store: new NamedStores(tables, silent).open('Journals'), userId: 'lena', log: silent });
  const showOutcome = vi.fn<(report: OrderReport) => void>();
  const wait = async (milliseconds: number) => void vi.setSystemTime(Date.now() + milliseconds);
  const actions = new OrderActions({ hub, orders, history, quotes, journal, showOutcome, log: silent, wait });
  return { orders, actions, showOutcome };
}
