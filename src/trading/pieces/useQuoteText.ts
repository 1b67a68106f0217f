import { type RefObject, useCallback } from 'react';
import { useLiveText } from '../../design/useLiveText';
import { useTexts } from '../../l10n/useTexts';
import { moveNames, type Quote, type QuoteBook } from '../model/quotes/quoteBook';

/** For text that follows the price of one instrument by itself. `write` keeps its identity as long as it does the same. */
export function useQuoteText<Element extends HTMLElement>(
  quotes: Pick<QuoteBook, 'read' | 'subscribe'>,
  symbol: string,
  write: (quote: Quote | undefined, element: HTMLElement) => string,
): RefObject<Element | null> {
  const { locale } = useTexts();
  const subscribe = useCallback((onChange: () => void) => quotes.subscribe(symbol, onChange), [quotes, symbol]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: numbers are written as the language has them
  const update = useCallback(
    (text: Text, element: HTMLElement) => {
      const shown = write(quotes.read(symbol), element);
      if (text.data !== shown) text.data = shown;
    },
    [quotes, symbol, write, locale],
  );
  return useLiveText<Element>(subscribe, update);
}

/** The last way that a price went stays until it goes the other one. */
export function showMove(element: HTMLElement, move: -1 | 0 | 1): void {
  if (move !== 0 && element.dataset.move !== moveNames[move]) element.dataset.move = moveNames[move];
}
