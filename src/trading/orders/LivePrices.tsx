import { useTexts } from '../../l10n/useTexts';
import type { TradingSymbol } from '../model/symbols/symbol';
import { LivePrice } from '../pieces/LivePrice';
import styles from './LivePrices.module.css';

interface Props {
  readonly symbol: Pick<TradingSymbol, 'name' | 'digits'>;
}

/** Both prices of an instrument, coloured by their direction. */
export function LivePrices({ symbol: { name, digits } }: Props) {
  const { t } = useTexts();
  const price = { symbol: name, digits, className: styles.price };
  return (
    <div className={styles.prices}>
      <span>
        {t('trade_buttons_sell_label')} <LivePrice {...price} side="bid" />
      </span>
      <span>
        {t('trade_buttons_buy_label')} <LivePrice {...price} side="ask" />
      </span>
    </div>
  );
}
