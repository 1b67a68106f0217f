import { decimal } from '../../core/decimal';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { moveNames, type QuoteBook } from '../model/quoteBook';
import type { TradingSymbol } from '../model/symbol';
import { useQuote } from '../model/useQuote';
import styles from './LivePrices.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  readonly quotes: QuoteBook;
}

/** Both prices of an instrument, coloured by their last move. */
export function LivePrices({ symbol: { name, digits }, quotes }: Props) {
  const { t } = useTexts();
  const quote = useQuote(quotes, name);
  return (
    <div className={styles.prices}>
      <span data-move={quote && moveNames[quote.bidMove]}>
        {t('transaction_full_switcher_sell_button')}
        <b>{formatPrice(decimal(quote?.bid ?? 0), digits)}</b>
      </span>
      <span data-move={quote && moveNames[quote.askMove]}>
        {t('transaction_full_switcher_buy_button')}
        <b>{formatPrice(decimal(quote?.ask ?? 0), digits)}</b>
      </span>
    </div>
  );
}
