import { filter, lastValueFrom, take, takeUntil } from 'rxjs';
import { AccountSettingsService } from '../accounts/model/accountSettingsService';
import { AccountsService } from '../accounts/model/accountsService';
import { Connectivity } from '../backend/http/connectivity';
import { Endpoints } from '../backend/http/endpoints';
import { HttpClient } from '../backend/http/httpClient';
import { TokenProviderKey } from '../backend/http/tokenProvider';
import { hubConnector } from '../backend/hub/hubSocket';
import { NamedStores } from '../backend/storage/namedStores';
import { isVisible$, wakeUps } from '../core/async/wakeUps';
import type { Container } from '../core/container';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { NavigationKey } from '../core/routing/navigation';
import { Texts } from '../l10n/texts';
import { Countries } from '../platform/countries/countries';
import { DeviceSettings } from '../platform/settings/deviceSettings';
import { AuthService } from '../session/model/authService';
import { UserService } from '../session/model/userService';
import { CandleChartRepository } from './charts/model/candleChartRepository';
import { AccountSockets } from './model/accountSockets';
import { HistoryStore } from './model/historyStore';
import { LiveProfits } from './model/liveProfits';
import { OrderActions } from './model/orderActions';
import { OrderJournal } from './model/orderJournal';
import { OrdersStore } from './model/ordersStore';
import { QuoteBook } from './model/quotes/quoteBook';
import { pairsOf } from './model/symbols/conversion';
import { MarketHoursLink } from './model/symbols/marketHoursLink';
import { MarketStatus } from './model/symbols/marketStatus';
import { SymbolsService } from './model/symbols/symbolsService';
import { tradingEndpoint } from './model/tradingEndpoint';
import { isAccountEvent, TradingHubKey } from './model/tradingHub';
import { showOrderOutcome } from './orders/showOrderOutcome';

export const trading: UserFeature = {
  name: 'Trading',
  register(container) {
    registerHub(container);
    registerInstruments(container);
    registerOrders(container);
    registerCharts(container);
  },
  whenStarted(container) {
    // Not created by the first page that shows them: an order placed on the markets page has to appear in its list.
    container.get(OrdersStore);
    container.get(HistoryStore);
    container.get(MarketHoursLink);
    void container.get(OrderActions).resume();
  },
  whenResumed(container) {
    const log = container.get(Loggers).get('flowTrading');
    container
      .get(SymbolsService)
      .refresh()
      .catch((error: unknown) => log.exception('The instruments stay as they were', error, 'SymbolsService'));
    container.get(HistoryStore).regroup();
  },
};

function registerHub(container: Container): void {
  container.singleton(TradingHubKey, () => {
    const accounts = container.get(AccountsService);
    const connectivity = container.get(Connectivity);
    const hub = new AccountSockets({
      accounts,
      settings: container.get(AccountSettingsService),
      connector: (account) => hubConnector(tradingEndpoint(container, account), account.id),
      quotes: container.get(QuoteBook),
      wakeUps,
      isVisible$,
      // The hub may work while the rest of the broker is down, and a local broker needs no network.
      isOnline: () => navigator.onLine || connectivity.isOnline$.value,
      defaultQuotePeriod: container.get(DeviceSettings).quotePeriod,
      log: container.get(Loggers).get('serviceSockets'),
    });
    accounts.follow(hub.events.pipe(filter(isAccountEvent)));
    return hub;
  });
}

function registerInstruments(container: Container): void {
  const loggers = container.get(Loggers);
  container.singleton(QuoteBook, () => new QuoteBook());
  container.singleton(MarketStatus, () => new MarketStatus(loggers.get('serviceSymbolMarketStatus')));
  container.singleton(MarketHoursLink, () => {
    const endpoints = container.get(Endpoints);
    return new MarketHoursLink({
      accounts: container.get(AccountsService),
      connector: (serverId) =>
        hubConnector({ endpoints, hub: ['symbols', serverId, 'symbols/settings'], tokens: container.get(TokenProviderKey) }),
      marketStatus: container.get(MarketStatus),
      wakeUps,
      log: loggers.get('serviceSockets'),
    });
  });
  container.singleton(SymbolsService, () => {
    const { user } = container.get(UserService);
    const log = loggers.get('flowTrading');
    const symbols = new SymbolsService({
      client: container.get(HttpClient),
      accounts: container.get(AccountsService),
      settings: container.get(AccountSettingsService),
      quotes: container.get(QuoteBook),
      marketStatus: container.get(MarketStatus),
      // The app also opens without the user's record. Once that has arrived, the instruments are loaded again.
      countryId: async () => user.value?.countryId ?? (await container.get(Countries).guess({ timeout: 1000 }))?.id,
      log,
    });
    if (!user.value) {
      const signedOut = lastValueFrom(symbols.categories);
      user.pipe(filter(Boolean), take(1), takeUntil(signedOut)).subscribe(() => {
        symbols.load(true).catch((error: unknown) => log.exception('Instruments cannot be loaded', error, 'SymbolsService'));
      });
    }
    return symbols;
  });
}

function registerOrders(container: Container): void {
  const loggers = container.get(Loggers);
  const log = loggers.get('flowPortfolio');

  container.singleton(LiveProfits, () => {
    const symbols = container.get(SymbolsService);
    const { live } = container.get(TradingHubKey);
    return new LiveProfits(container.get(QuoteBook), (name) => {
      const { contractSize: contract, conversion } = symbols.find(name) ?? {};
      // Prices from before a pause are old; the broker's figure is newer.
      const areLive = [name, ...pairsOf(conversion)].every((each) => live.value.has(each));
      return contract && conversion && areLive ? { contract, conversion } : undefined;
    });
  });

  container.singleton(OrdersStore, () => {
    const accounts = container.get(AccountsService);
    const settings = container.get(AccountSettingsService);
    const device = container.get(DeviceSettings);
    return new OrdersStore({
      accounts,
      hub: container.get(TradingHubKey),
      profits: container.get(LiveProfits),
      ordersPeriod: async (accountId) => {
        const account = accounts.find(accountId);
        const own = account && (await settings.read(account).catch(() => undefined));
        return own?.orderPeriod ?? device.orderPeriod;
      },
      symbols: container.get(SymbolsService),
      log,
    });
  });
  container.singleton(HistoryStore, () => new HistoryStore(container.get(TradingHubKey), log));

  container.singleton(
    OrderActions,
    () =>
      new OrderActions({
        hub: container.get(TradingHubKey),
        orders: container.get(OrdersStore),
        history: container.get(HistoryStore),
        quotes: container.get(QuoteBook),
        journal: new OrderJournal({
          store: container.get(NamedStores).open('Journals'),
          userId: container.get(AuthService).userId,
          log: loggers.get('flowTrading'),
        }),
        showOutcome: (report) =>
          showOrderOutcome(
            {
              texts: container.get(Texts).inUse.value,
              navigation: container.get(NavigationKey),
              accounts: container.get(AccountsService),
              symbols: container.get(SymbolsService),
            },
            report,
          ),
        log: loggers.get('flowTrading'),
      }),
  );
}

function registerCharts(container: Container): void {
  container.singleton(
    CandleChartRepository,
    () =>
      new CandleChartRepository({
        client: container.get(HttpClient),
        hub: container.get(TradingHubKey),
        serverOf: (accountId) => container.get(AccountsService).find(accountId)?.serverId,
        store: container.get(NamedStores).open('CandleChart'),
        userId: () => container.get(AuthService).userId,
        log: container.get(Loggers).get('flowTrading'),
      }),
  );
}
