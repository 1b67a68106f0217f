import { createRoot } from 'react-dom/client';
import { BehaviorSubject } from 'rxjs';
import type { AccountFigures } from '../../src/accounts/model/account';
import { decimal } from '../../src/core/decimal';
import { Logger } from '../../src/core/log/logger';
import { Services } from '../../src/core/services';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import { accountServices } from '../../src/testing/accountServices';
import { LiveProfits } from '../../src/trading/model/liveProfits';
import { OrdersStore } from '../../src/trading/model/ordersStore';
import { QuoteBook } from '../../src/trading/model/quotes/quoteBook';
import type { SymbolCategory } from '../../src/trading/model/symbols/symbol';
import { SymbolsService } from '../../src/trading/model/symbols/symbolsService';
import { OrdersTab } from '../../src/trading/portfolio/OrdersTab';
import { appHub } from '../common/appHub';
import { names } from './trades';

const nothing = (): void => undefined;

/** The app's list with its own stores. */
export async function openAppPage(root: HTMLElement): Promise<void> {
  const log = new Logger('common', 'none', []);
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const quotes = new QuoteBook();
  const symbols = { categories: new BehaviorSubject<readonly SymbolCategory[]>([]), find: () => undefined };
  // No exchange rates, because the bare page has none either.
  const profits = new LiveProfits(quotes, () => ({ contract: decimal(100_000), conversion: { steps: [], digits: 2 } }));
  const accounts = { figures: () => new BehaviorSubject<AccountFigures | undefined>(undefined) };
  const orders = new OrdersStore({ accounts, hub: appHub(quotes, log), profits, ordersPeriod: async () => 500, symbols, log });
  orders.expanded.trades.next(new Set(names));

  const services = accountServices([QuoteBook, quotes], [LiveProfits, profits], [OrdersStore, orders], [SymbolsService, symbols]);
  createRoot(root).render(
    <TextsProvider texts={texts}>
      <Services container={services}>
        <OrdersTab kind="trades" isReadOnly={false} symbolToShow={undefined} onOpen={nothing} onEnd={nothing} onTrade={nothing} />
      </Services>
    </TextsProvider>,
  );
}
