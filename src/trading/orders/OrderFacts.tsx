import type { Decimal } from '../../core/decimal';
import { Facts } from '../../design/cards/Facts';
import { copyText } from '../../design/feedback/copyText';
import { Icon } from '../../design/icons/Icon';
import { SpokenText } from '../../design/text/SpokenText';
import { trendOf } from '../../design/trendOf';
import { formatDate } from '../../l10n/dates';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { closingPrice, isPendingType, type Prices, type Side } from '../model/orderRules';
import type { TradeRecord } from '../model/tradingHub';
import { LivePrices } from './LivePrices';
import styles from './OrderFacts.module.css';

interface Props {
  readonly order: TradeRecord;
  readonly side: Side;
  readonly prices: Prices | undefined;
  readonly digits: number;
}

/** Data of a trade or order, with the current prices. */
export function OrderFacts({ order, side, prices, digits }: Props) {
  const { t } = useTexts();
  const isPending = isPendingType(order.type);
  const copied = t(isPending ? 'order_id_copied_to_clipboard' : 'trade_id_copied_to_clipboard');
  return (
    <div className={styles.order}>
      {!isPending && prices && <Move open={order.price} prices={prices} side={side} digits={digits} />}
      <LivePrices symbol={{ name: order.symbol, digits }} />
      <Facts
        rows={[
          [t('order_open_time_title'), formatDate(order.openTime, 'dateTime')],
          [
            t(isPending ? 'order_id_title' : 'trade_id_title'),
            <button key="id" type="button" className={styles.id} onClick={() => copyText(String(order.id), copied)}>
              <SpokenText>{t('label_copy')} </SpokenText>
              {order.id}
              <Icon name="copy" size={18} />
            </button>,
          ],
        ]}
      />
    </div>
  );
}

interface MoveProps {
  readonly open: Decimal;
  readonly prices: Prices;
  readonly side: Side;
  readonly digits: number;
}

function Move({ open, prices, side, digits }: MoveProps) {
  const { t } = useTexts();
  const current = closingPrice(side, prices);
  const change = side === 'buy' ? current.minus(open) : open.minus(current);
  return (
    <div className={styles.move}>
      <span>
        {t('trade_edit_open')}
        <b>{formatPrice(open, digits)}</b>
      </span>
      <span>
        {t('trade_edit_current')}
        <b>{formatPrice(current, digits)}</b>
      </span>
      <span>
        {t('trade_edit_change')}
        <b data-sign={trendOf(change)}>{formatPrice(change, digits, { showPlus: true })}</b>
      </span>
    </div>
  );
}
