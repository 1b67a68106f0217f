import '../../src/design/theme/theme.css';
import './page.css';
import { quoteMessages } from '../common/quoteMessages';
import { message, type Script } from '../common/script';
import { rootElement, side } from '../common/side';
import { openPrice } from '../common/wanderingPrices';
import { names, tradesOfEach } from './trades';

if (side === 'app') await (await import('./appPage')).openAppPage(rootElement());
else if (side) (await import('./bare')).openBarePage(rootElement());

const orders = names.flatMap((symbol, index) =>
  Array.from({ length: tradesOfEach }, (_, place) => ({
    ...{ Id: index * tradesOfEach + place + 1, Tm: '2026-03-02T09:30:12Z', CTm: null, Symbol: symbol, Type: 0, TradeRecordState: 0 },
    ...{ VolumeLots: 0.1, Digits: 5, Price: openPrice(index), ClosePrice: null, SL: 0, TP: 0, Comment: '', Profit: place },
  })),
);

/** Twice a second the broker repeats all open trades with their profits. */
const script = (rate: number): Script => ({
  replies: { GetOpenedOrders: { orders } },
  streams: [quoteMessages(names, rate), { every: 500, messages: [message('SendOrders', orders)] }],
});

const oneQuote = (price: string): string => message('SendQuotes', [{ s: names[2] ?? '', t: '2026-03-02T09:30:12Z', b: price, a: price, d: 5 }]);

Object.assign(window, { bench: { script, oneQuote } });
