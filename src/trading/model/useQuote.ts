import { useCallback, useSyncExternalStore } from 'react';
import type { Quote, QuoteBook } from './quoteBook';

/** The latest price for a single place on a screen; lists write straight into their cells instead. */
export function useQuote(quotes: QuoteBook, symbol: string): Quote | undefined {
  return useSyncExternalStore(
    useCallback((onChange) => quotes.subscribe(symbol, onChange), [quotes, symbol]),
    () => quotes.read(symbol),
  );
}
