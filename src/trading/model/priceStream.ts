import { Observable } from 'rxjs';
import { type Decimal, decimal } from '../../core/decimal';
import type { Prices } from './orderRules';
import type { QuoteBook } from './quotes/quoteBook';

type Quotes = Pick<QuoteBook, 'read' | 'subscribe'>;

function pricesOf(quotes: Quotes, symbol: string): Prices | undefined {
  const quote = quotes.read(symbol);
  return quote && { bid: decimal(quote.bid), ask: decimal(quote.ask) };
}

export const bidOf =
  (quotes: Quotes) =>
  (symbol: string): Decimal | undefined =>
    pricesOf(quotes, symbol)?.bid;

/** Current prices of an instrument, and every change. */
export const priceStream = (quotes: Quotes, symbol: string): Observable<Prices | undefined> =>
  new Observable((reader) => {
    reader.next(pricesOf(quotes, symbol));
    return quotes.subscribe(symbol, () => reader.next(pricesOf(quotes, symbol)));
  });
