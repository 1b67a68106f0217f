// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { AddressedAccount } from '../../accounts/addressed/AddressedAccount';
import { AccountsService } from '../../accounts/model/accountsService';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { Analytics } from '../../platform/analytics/analytics';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { FakeTradingHub, trade } from '../../testing/fakeTradingHub';
import { memoryStore } from '../../testing/memoryStore';
import { showPage } from '../../testing/showPage';
import { silentLog as silent } from '../../testing/silentLog';
import { accountJson } from '../../testing/testAccount';
import { testOrders } from '../../testing/testOrders';
import { LiveProfits } from '../model/liveProfits';
import { OrderActions } from '../model/orderActions';
import { OrdersStore } from '../model/ordersStore';
import { QuoteBook } from '../model/quotes/quoteBook';
import { MarketStatus } from '../model/symbols/marketStatus';
import { SymbolsService } from '../model/symbols/symbolsService';
import { TradingHubKey } from '../model/tradingHub';
import { OrderDetailsPage } from './OrderDetailsPage';

const account = (id: string) => accountJson({ id, serverId: id });
const symbol = {
  ...{ id: 1, symbolName: 'EURUSD', localization: {}, swapLong: '0', swapShort: '0', digits: 5 },
  ...{ contractSize: '100000', lotMin: '0.01', lotMax: '50' },
};

test('opens the order of the account in the URL, not one with the same id on another server', async () => {
  const store = memoryStore();
  const secrets = { ...store, read: async () => undefined };
  const accounts = new AccountsService({ send: async (_, read) => read([account('A'), account('B')]) }, secrets, silent);
  const quotes = new QuoteBook();
  const marketStatus = new MarketStatus(silent);
  const symbols = new SymbolsService({
    ...{ accounts, quotes, marketStatus, countryId: () => 1, log: silent },
    client: { send: async (_, read) => read([{ id: 1, localization: {}, symbols: [symbol] }]) },
    settings: {
      read: async () => ({ favourites: [], quotePeriod: undefined, orderPeriod: undefined }),
      lastFavourites: async () => [],
      saveFavourites: async () => undefined,
    },
  });
  await accounts.refresh();
  for (const id of ['B', 'A']) {
    accounts.select(id);
    await symbols.load();
  }
  const hub = new FakeTradingHub();
  hub.open = { A: [trade({ id: 5, volume: '0.1' })], B: [trade({ id: 5, volume: '0.2' })] };
  accounts.active.subscribe((active) => hub.connection.next({ accountId: active?.id, state: 'connected' }));
  const { orders, actions } = testOrders(hub, quotes);
  await vi.waitFor(() => expect(orders.find(5)).toBeDefined());

  const container = new Container();
  container.singleton(Analytics, () => ({ logEvent: () => undefined }) as unknown as Analytics);
  container.singleton(AppConfiguration, () => new AppConfiguration({}));
  container.singleton(AccountsService, () => accounts);
  container.singleton(AmountVisibility, () => new AmountVisibility(store, silent));
  container.singleton(SymbolsService, () => symbols);
  container.singleton(OrdersStore, () => orders);
  container.singleton(OrderActions, () => actions);
  container.singleton(QuoteBook, () => quotes);
  container.singleton(MarketStatus, () => marketStatus);
  container.singleton(LiveProfits, () => new LiveProfits(quotes, () => undefined));
  container.singleton(Loggers, () => new Loggers({ common: 'none' }, []));
  container.singleton(TradingHubKey, () => ({ ...hub, subscribeCandles: () => () => undefined }));
  container.singleton(NavigationKey, fakeNavigation);
  await showPage(
    <AddressedAccount accountId="B">
      <OrderDetailsPage params={{ accountId: 'B', orderId: 5 }} extra={undefined} />
    </AddressedAccount>,
    container,
  );
  await vi.waitFor(() => expect(document.body.textContent).toContain('+0.2'));
});
