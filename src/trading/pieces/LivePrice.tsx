import { useCallback } from 'react';
import { decimal } from '../../core/decimal';
import { formatPrice } from '../../l10n/money';
import type { Quote } from '../model/quotes/quoteBook';
import { showMove, useQuoteText } from './useQuoteText';

interface Props {
  readonly symbol: string;
  /** `bid`: price to sell at, `ask`: price to buy at. */
  readonly side: 'bid' | 'ask';
  readonly digits: number;
  readonly className?: string | undefined;
}

/** A price that updates itself without rendering. `data-move` has its last direction. */
export function LivePrice({ symbol, side, digits, className }: Props) {
  const write = useCallback(
    (quote: Quote | undefined, element: HTMLElement) => {
      if (!quote) return '–';
      showMove(element, side === 'bid' ? quote.bidMove : quote.askMove);
      return formatPrice(decimal(quote[side]), digits);
    },
    [side, digits],
  );
  return <span ref={useQuoteText<HTMLSpanElement>(symbol, write)} className={className} dir="ltr" />;
}
