import { decimal } from '../../core/decimal';
import { trendOf } from '../../design/trendOf';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { QuoteBook } from '../model/quoteBook';
import type { TradingSymbol } from '../model/symbol';
import { useQuote } from '../model/useQuote';
import styles from './PriceHeadline.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  readonly quotes: QuoteBook;
}

/** The present price, and how far it is from yesterday's last one. */
export function PriceHeadline({ symbol: { name, digits, previousClose }, quotes }: Props) {
  useTexts();
  const quote = useQuote(quotes, name);
  if (!quote) return <p className={styles.price}>–</p>;
  const bid = decimal(quote.bid);
  const change = previousClose.gt(0) ? bid.minus(previousClose).div(previousClose).times(100) : undefined;
  const direction = change && trendOf(change);
  return (
    <p className={styles.price}>
      {formatPrice(bid, digits)}
      {change && (
        <small data-direction={direction} dir="ltr">
          {direction === 'up' ? '▲ +' : direction === 'down' ? '▼ ' : ''}
          {formatPrice(change)} %
        </small>
      )}
    </p>
  );
}
