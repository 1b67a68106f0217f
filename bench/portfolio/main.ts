import '../../src/design/theme/theme.css';
import './page.css';
import { quoteMessages } from '../common/quoteMessages';
import { message, type Script } from '../common/script';
import { rootElement, side } from '../common/side';
import { listTrades, names } from './trades';

if (side === 'app') await (await import('./appPage')).openAppPage(rootElement());
else if (side) (await import('./bare')).openBarePage(rootElement());

/** The broker resends all open trades with their profits twice a second. */
const period = 500;

function script(rate: number, every: number): Script {
  const lists: string[] = [];
  let count = 0;
  const quotes = quoteMessages(names, rate, every, (bids) => {
    if ((++count * every) % period === 0) lists.push(message('SendOrders', listTrades(bids)));
  });
  return { replies: { GetOpenedOrders: { orders: listTrades(new Map()) } }, streams: [quotes, { every: period, messages: lists }] };
}

const oneQuote = (price: string): string =>
  message('SendQuotes', [{ s: names[2] ?? '', t: '2026-03-02T09:30:12Z', b: price, a: price, d: 5 }]);

Object.assign(window, { bench: { script, oneQuote } });
