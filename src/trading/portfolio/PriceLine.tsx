import { useLayoutEffect, useRef } from 'react';
import { decimal } from '../../core/decimal';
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
  const line = useRef<HTMLSpanElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: numbers are written as the language has them
  useLayoutEffect(() => {
    const element = line.current;
    if (!element) return;
    const text = element.appendChild(document.createTextNode(''));
    let shown: string | undefined;
    const write = (): void => {
      const quote = quotes.read(symbol);
      const price = side === 'buy' ? quote?.bid : quote?.ask;
      if (!quote || price === undefined || price === shown) return;
      shown = price;
      text.data = `> ${formatPrice(decimal(price), digits)}`;
      const move = moveNames[side === 'buy' ? quote.bidMove : quote.askMove];
      if (move !== 'none' && element.dataset.move !== move) element.dataset.move = move;
    };
    write();
    const stop = quotes.subscribe(symbol, write);
    return () => {
      stop();
      text.remove();
    };
  }, [symbol, digits, side, quotes, locale]);
  return <span ref={line} className={styles.line} dir="ltr" />;
}
