import { decimal } from '../../core/decimal';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { TradeCondition } from '../model/orderRules';
import type { QuoteBook } from '../model/quoteBook';
import type { TradingSymbol } from '../model/symbol';
import { useQuote } from '../model/useQuote';
import styles from './TradeButtons.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  readonly quotes: QuoteBook;
  readonly isEnabled: boolean;
  readonly onPress: (side: TradeCondition) => void;
}

/** Sell and Buy with the prices they are done at, and the spread between them. */
export function TradeButtons({ symbol: { name, digits }, quotes, isEnabled, onPress }: Props) {
  const { t } = useTexts();
  const quote = useQuote(quotes, name);
  const [bid, ask] = [decimal(quote?.bid ?? 0), decimal(quote?.ask ?? 0)];
  return (
    <div className={styles.buttons}>
      <button type="button" className={styles.sell} disabled={!isEnabled} onClick={() => onPress('sell')}>
        <span>{t('trade_buttons_sell_label')}</span>
        <strong>{formatPrice(bid, digits)}</strong>
      </button>
      <span className={styles.spread}>{formatPrice(ask.minus(bid), digits)}</span>
      <button type="button" className={styles.buy} disabled={!isEnabled} onClick={() => onPress('buy')}>
        <span>{t('trade_buttons_buy_label')}</span>
        <strong>{formatPrice(ask, digits)}</strong>
      </button>
    </div>
  );
}
