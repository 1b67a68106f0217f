import { createRoot } from 'react-dom/client';
import { BehaviorSubject, EMPTY } from 'rxjs';
import { decimal } from '../../src/core/decimal';
import { Logger } from '../../src/core/log/logger';
import { Services } from '../../src/core/services';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import { accountServices } from '../../src/testing/accountServices';
import { HistoryStore } from '../../src/trading/model/historyStore';
import { SymbolsService } from '../../src/trading/model/symbols/symbolsService';
import type { HubConnection, TradeRecord } from '../../src/trading/model/tradingHub';
import { HistoryTab } from '../../src/trading/portfolio/HistoryTab';
import { symbolNames } from '../common/wanderingPrices';

const names = symbolNames(40);
const days = 90 * 86_400_000;

const closedTrade = (count: number, index: number): TradeRecord => {
  const closeTime = new Date(Date.now() - (index * days) / count);
  return {
    ...{ id: index + 1, openTime: closeTime, closeTime, symbol: names[index % names.length] ?? '', type: 'buy', state: 'closedNormal' },
    ...{ volume: decimal('0.1'), digits: 5, price: decimal('1.1'), closePrice: decimal('1.2'), stopLoss: undefined, takeProfit: undefined },
    ...{ comment: '', profit: decimal('12.34') },
  };
};

/** The app's history tab with the given number of trades. Resolves when all of them are rendered. */
export async function openHistory(root: HTMLElement): Promise<(count: number) => Promise<void>> {
  const log = new Logger('common', 'none', []);
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  return async (count) => {
    const connection = new BehaviorSubject<HubConnection>({ accountId: '1', state: 'connected' });
    const ordersHistory = async () => Array.from({ length: count }, (_, index) => closedTrade(count, index));
    const history = new HistoryStore({ connection, events: EMPTY, ordersHistory }, log);
    const page = createRoot(root);
    page.render(
      <TextsProvider texts={texts}>
        <Services container={accountServices([HistoryStore, history], [SymbolsService, { categories: new BehaviorSubject([]) }])}>
          <HistoryTab onOpen={() => undefined} />
        </Services>
      </TextsProvider>,
    );
    while (root.querySelectorAll('section button').length < count) await new Promise(requestAnimationFrame);
    page.unmount();
    history.dispose();
  };
}
