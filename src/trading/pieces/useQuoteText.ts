import { type RefObject, useCallback } from 'react';
import { useService } from '../../core/services';
import { useLiveText } from '../../design/useLiveText';
import { useTexts } from '../../l10n/useTexts';
import { moveNames, type Quote, QuoteBook } from '../model/quotes/quoteBook';

/** For a text that follows the price of an instrument without rendering. Keep the identity of `write`. */
export function useQuoteText<Element extends HTMLElement>(
  symbol: string,
  write: (quote: Quote | undefined, element: HTMLElement) => string,
): RefObject<Element | null> {
  const quotes = useService(QuoteBook);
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

/** The direction stays until the price moves the other way. */
export function showMove(element: HTMLElement, move: -1 | 0 | 1): void {
  if (move !== 0 && element.dataset.move !== moveNames[move]) element.dataset.move = moveNames[move];
}
