import { createRoot } from 'react-dom/client';
import { BehaviorSubject, Subject } from 'rxjs';
import { decimal } from '../../src/core/decimal';
import { Logger } from '../../src/core/logger';
import english from '../../src/l10n/messages/en.json';
import { Texts } from '../../src/l10n/texts';
import { TextsProvider } from '../../src/l10n/useTexts';
import { LiveProfits } from '../../src/trading/model/liveProfits';
import { OrdersStore } from '../../src/trading/model/ordersStore';
import { QuoteBook } from '../../src/trading/model/quoteBook';
import type { SymbolCategory } from '../../src/trading/model/symbol';
import type { HubConnection, HubEvent, TradeRecord } from '../../src/trading/model/tradingHub';
import { OrdersTab } from '../../src/trading/portfolio/OrdersTab';
import { openPrice } from '../common/quoteMessages';
import { type Feed, names, tradesOfEach } from './feed';

const accountId = '1';
const nothing = (): void => undefined;

/** A new list each time, as it comes off the wire. */
const listOrders = (): readonly TradeRecord[] =>
  names.flatMap((symbol, index) =>
    Array.from({ length: tradesOfEach }, (_, place): TradeRecord => {
      const price = decimal(openPrice(index));
      return {
        ...{ id: index * tradesOfEach + place + 1, openTime: new Date(0), closeTime: undefined, symbol, type: 'buy', state: 'openNormal' },
        ...{ volume: decimal('0.1'), digits: 5, price, closePrice: undefined, stopLoss: undefined, takeProfit: undefined, comment: '' },
        profit: decimal(place),
      };
    }),
  );

/** The app's own list behind its own stores: only the hub is missing. */
export async function openAppPage(root: HTMLElement): Promise<Feed> {
  const log = new Logger('common', 'none', []);
  const texts = new Texts({ fetchCatalogue: async () => english, brand: 'qrv', settings: {} });
  await texts.use({ language: 'en' });
  const quotes = new QuoteBook();
  const events = new Subject<HubEvent>();
  const profits = new LiveProfits(quotes, () => ({ contract: decimal(100_000), accountCurrency: 'USD' }));
  const orders = new OrdersStore({
    hub: {
      connection: new BehaviorSubject<HubConnection>({ accountId, state: 'connected' }),
      events,
      openedOrders: async () => listOrders(),
      changeOrdersPeriod: async () => undefined,
      subscribeQuotes: () => nothing,
    },
    profits,
    ordersPeriod: async () => 500,
    pricedBy: () => [],
    log,
  });
  orders.expanded.trades.next(new Set(names));

  createRoot(root).render(
    <TextsProvider texts={texts}>
      <OrdersTab
        kind="trades"
        orders={orders}
        symbols={{ categories: new BehaviorSubject<readonly SymbolCategory[]>([]), find: () => undefined }}
        quotes={quotes}
        look={{ profits, currencySign: '$', isShown: true }}
        isReadOnly={false}
        symbolToShow={undefined}
        onOpen={nothing}
        onEnd={nothing}
      />
    </TextsProvider>,
  );
  return {
    quotes: (latest) => latest.forEach(quotes.write, quotes),
    orders: () => events.next({ accountId, type: 'orders', orders: listOrders() }),
  };
}
