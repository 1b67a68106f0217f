import { useCallback } from 'react';
import { decimal } from '../../core/decimal';
import { useLiveText } from '../../design/useLiveText';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { TradeCondition } from '../model/orderRules';
import { moveNames, type QuoteBook } from '../model/quoteBook';
import styles from './PriceLine.module.css';

interface Props {
  readonly symbol: string;
  readonly digits: number;
  readonly side: TradeCondition;
  readonly quotes: QuoteBook;
}

/** The price that the position would be closed at, and which way it went last. It writes itself. */
export function PriceLine({ symbol, digits, side, quotes }: Props) {
  const { locale } = useTexts();
  const subscribe = useCallback((onChange: () => void) => quotes.subscribe(symbol, onChange), [quotes, symbol]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: numbers are written as the language has them
  const write = useCallback(
    (text: Text, element: HTMLElement) => {
      const quote = quotes.read(symbol);
      const price = side === 'buy' ? quote?.bid : quote?.ask;
      if (!quote || price === undefined) return;
      const shown = `> ${formatPrice(decimal(price), digits)}`;
      if (text.data !== shown) text.data = shown;
      const move = moveNames[side === 'buy' ? quote.bidMove : quote.askMove];
      if (move !== 'none' && element.dataset.move !== move) element.dataset.move = move;
    },
    [symbol, digits, side, quotes, locale],
  );
  return <span ref={useLiveText<HTMLSpanElement>(subscribe, write)} className={styles.line} dir="ltr" />;
}
