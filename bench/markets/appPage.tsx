import { createRoot } from 'react-dom/client';
import { BehaviorSubject, NEVER } from 'rxjs';
import { readAccount } from '../../src/accounts/model/account';
import type { HubListeners } from '../../src/backend/hub/hubSocket';
import { zero } from '../../src/core/decimal';
import { Logger } from '../../src/core/logger';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import styles from '../../src/trading/markets/MarketsPage.module.css';
import { QuoteList } from '../../src/trading/markets/QuoteList';
import { AccountSockets } from '../../src/trading/model/accountSockets';
import { MarketStatus } from '../../src/trading/model/marketStatus';
import { QuoteBook } from '../../src/trading/model/quoteBook';
import type { TradingSymbol } from '../../src/trading/model/symbol';
import type { HubConnection, Withheld } from '../../src/trading/model/tradingHub';
import frame from '../../src/trading/pieces/AccountFrame.module.css';
import { names, type TakeQuotes } from './feed';

const account = readAccount({
  id: '1',
  tradingAccountNumber: '500001',
  currency: 'USD',
  group: 'bench',
  tradingAccountType: 0,
  serverId: '1',
  serverType: 1,
  enabled: true,
});

const day = 86_400_000;

const symbols = names.map(
  (name, id): TradingSymbol => ({
    id,
    name,
    description: { l10NKey: '', defaultValue: `Description of ${name}` },
    categoryId: 1,
    iconUrl: undefined,
    digits: 5,
    lastBid: undefined,
    lastAsk: undefined,
    lastBidChange: undefined,
    lastAskChange: undefined,
    previousClose: zero,
    tradeMode: 'full',
    marketOpenFrom: new Date(Date.now() + 2 * day),
    marketOpenTo: new Date(Date.now() + day),
    contractSize: undefined,
    lotMin: undefined,
    lotMax: undefined,
    lotStep: undefined,
    tickSize: undefined,
    minimumStopDistance: undefined,
    maximumLeverage: undefined,
    swapLong: undefined,
    swapShort: undefined,
    commission: undefined,
  }),
);

const still = {
  connection: new BehaviorSubject<HubConnection>({ accountId: '1', state: 'connected' }),
  withheld: new BehaviorSubject<Withheld>({ quotes: new Set(), candles: new Set() }),
};
const nothing = (): void => undefined;

/** The app's own list behind the app's own trading hub: only the socket is missing. */
export async function openAppPage(root: HTMLElement): Promise<TakeQuotes> {
  const log = new Logger('common', 'none', []);
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const quotes = new QuoteBook();
  const marketStatus = new MarketStatus(log);
  marketStatus.update(symbols);

  const listeners = await new Promise<HubListeners>((resolve) => {
    const socket = { invoke: async () => ({ accessFailed: 0, exception: null, status: 1 }), stop: async () => undefined };
    new AccountSockets({
      accounts: {
        accounts: new BehaviorSubject<readonly (typeof account)[]>([account]),
        active: new BehaviorSubject<typeof account | undefined>(account),
      },
      settings: { read: async () => ({ favourites: [], quotePeriod: undefined, orderPeriod: undefined }) },
      connector: () => async (given) => {
        resolve(given);
        return socket;
      },
      quotes,
      wakeUps: NEVER,
      isSeen: NEVER,
      isOnline: () => true,
      defaultQuotePeriod: 500,
      log,
    });
  });

  createRoot(root).render(
    <TextsProvider texts={texts}>
      <div className={frame.page}>
        <main className={styles.content}>
          <QuoteList
            symbols={symbols}
            favourites={[]}
            tradeCounts={new Map()}
            profitLook={{ profits: { read: () => undefined, subscribe: () => nothing }, currencySign: '$', isShown: true }}
            hub={{ subscribeQuotes: () => nothing, ...still }}
            quotes={quotes}
            marketStatus={marketStatus}
            onOpen={nothing}
            onOpenTrades={nothing}
            onToggleFavourite={nothing}
          />
        </main>
      </div>
    </TextsProvider>,
  );
  return (records) => listeners.events.SendQuotes?.(records);
}
