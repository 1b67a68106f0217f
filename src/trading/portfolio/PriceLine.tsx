import type { TradeCondition } from '../model/orderRules';
import type { QuoteBook } from '../model/quotes/quoteBook';
import { LivePrice } from '../pieces/LivePrice';
import styles from './PriceLine.module.css';

interface Props {
  readonly symbol: string;
  readonly digits: number;
  readonly side: TradeCondition;
  readonly quotes: QuoteBook;
}

/** The closing price of a position, with its direction. */
export const PriceLine = ({ side, ...price }: Props) => (
  <span className={styles.line} dir="ltr">
    <LivePrice {...price} side={side === 'buy' ? 'bid' : 'ask'} className={styles.price} />
  </span>
);
