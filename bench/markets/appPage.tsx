import { createRoot } from 'react-dom/client';
import { zero } from '../../src/core/decimal';
import { Logger } from '../../src/core/log/logger';
import { Services } from '../../src/core/services';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import { accountServices } from '../../src/testing/accountServices';
import styles from '../../src/trading/markets/MarketsPage.module.css';
import { QuoteList } from '../../src/trading/markets/QuoteList';
import { QuoteBook } from '../../src/trading/model/quotes/quoteBook';
import { MarketStatus } from '../../src/trading/model/symbols/marketStatus';
import type { TradingSymbol } from '../../src/trading/model/symbols/symbol';
import { TradingHubKey } from '../../src/trading/model/tradingHub';
import frame from '../../src/trading/pieces/AccountFrame.module.css';
import { appHub } from '../common/appHub';
import { names } from './names';

const day = 86_400_000;

const symbols = names.map(
  (name, id): TradingSymbol => ({
    id,
    name,
    baseName: name,
    description: { l10NKey: '', defaultValue: `Description of ${name}` },
    currency: undefined,
    pair: undefined,
    conversion: undefined,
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
  }),
);

const nothing = (): void => undefined;

/** The app's list with the app's trading hub. */
export async function openAppPage(root: HTMLElement): Promise<void> {
  const log = new Logger('common', 'none', []);
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const quotes = new QuoteBook();
  const marketStatus = new MarketStatus(log);
  marketStatus.update(symbols);

  const services = accountServices([QuoteBook, quotes], [MarketStatus, marketStatus], [TradingHubKey, appHub(quotes, log)]);
  createRoot(root).render(
    <TextsProvider texts={texts}>
      <Services container={services}>
        <div className={frame.page}>
          <main className={styles.content}>
            <QuoteList symbols={symbols} favourites={[]} trades={[]} onOpen={nothing} onOpenTrades={nothing} onToggleFavourite={nothing} />
          </main>
        </div>
      </Services>
    </TextsProvider>,
  );
}
