import type { Quote } from '../../src/trading/model/quoteBook';
import { messagesASecond, quoteMessages, symbolNames } from '../common/quoteMessages';

/** What both pages are fed with. */
export interface Feed {
  readonly quotes: (quotes: readonly Quote[]) => void;
  /** Twice a second the broker repeats all open trades with their profits. */
  readonly orders: () => void;
}

export const names = symbolNames(40);
export const tradesOfEach = 5;

export function stream(rate: number, { quotes, orders }: Feed): void {
  const size = Math.round(rate / messagesASecond);
  const messages = quoteMessages(names, size, (symbol, bid, ask): Quote => ({ symbol, bid, ask, time: 1, bidMove: 1, askMove: 1 }));
  let next = 0;
  setInterval(() => quotes(messages[next++ % messages.length] ?? []), 1000 / messagesASecond);
  setInterval(orders, 500);
}
