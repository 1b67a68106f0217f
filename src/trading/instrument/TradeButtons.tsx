import { useCallback, useSyncExternalStore } from 'react';
import { decimal } from '../../core/decimal';
import { useService } from '../../core/services';
import { SpokenText } from '../../design/text/SpokenText';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { Side } from '../model/orderRules';
import { type Quote, QuoteBook } from '../model/quotes/quoteBook';
import type { TradingSymbol } from '../model/symbols/symbol';
import { LivePrice } from '../pieces/LivePrice';
import { useQuoteText } from '../pieces/useQuoteText';
import styles from './TradeButtons.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  readonly isEnabled: boolean;
  readonly onPress: (side: Side) => void;
}

/** Sell and Buy with their prices and the spread. */
export function TradeButtons({ symbol: { name, digits }, isEnabled, onPress }: Props) {
  const quotes = useService(QuoteBook);
  const { t } = useTexts();
  const price = { symbol: name, digits, className: styles.price };
  const spread = useCallback(
    (quote: Quote | undefined) => (quote ? formatPrice(decimal(quote.ask).minus(quote.bid), digits) : ''),
    [digits],
  );
  const subscribe = useCallback((onChange: () => void) => quotes.subscribe(name, onChange), [quotes, name]);
  const hasPrice = useSyncExternalStore(subscribe, () => quotes.read(name) !== undefined);
  return (
    <div className={styles.buttons}>
      <button type="button" className={styles.sell} disabled={!isEnabled || !hasPrice} onClick={() => onPress('sell')}>
        <span>{t('trade_buttons_sell_label')}</span>
        <LivePrice {...price} side="bid" />
      </button>
      <SpokenText>{t('label_spread')} </SpokenText>
      <span ref={useQuoteText<HTMLSpanElement>(name, spread)} className={styles.spread} />
      <button type="button" className={styles.buy} disabled={!isEnabled || !hasPrice} onClick={() => onPress('buy')}>
        <span>{t('trade_buttons_buy_label')}</span>
        <LivePrice {...price} side="ask" />
      </button>
    </div>
  );
}
