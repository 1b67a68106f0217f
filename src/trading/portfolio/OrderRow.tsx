import { memo } from 'react';
import { Icon } from '../../design/icons/Icon';
import { SpokenText } from '../../design/text/SpokenText';
import { formatNumber, formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { isPendingType, sideOf, signedVolume } from '../model/orderRules';
import type { TradeRecord } from '../model/tradingHub';
import { LivePrice } from '../pieces/LivePrice';
import { LiveProfit } from '../pieces/LiveProfit';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import styles from './OrderRow.module.css';

interface Props {
  readonly record: TradeRecord;
  readonly digits: number;
  readonly isReadOnly: boolean;
  readonly onOpen: (record: TradeRecord) => void;
  /** Closes a trade or deletes an order. */
  readonly onEnd: (record: TradeRecord) => void;
}

export const OrderRow = memo(function OrderRow({ record, digits, isReadOnly, onOpen, onEnd }: Props) {
  const { t } = useTexts();
  const isPending = isPendingType(record.type);
  const side = sideOf(record.type);
  /** The price that closes the trade, or executes the order. */
  const awaited = (side === 'buy') === isPending ? 'ask' : 'bid';
  const price = `@${formatPrice(record.price, record.digits ?? digits)}`;
  return (
    <div className={styles.row}>
      <button type="button" className={styles.open} onClick={() => onOpen(record)}>
        <span className={styles.deal}>
          <SignedVolumeChip volume={signedVolume(record)} isOutlined={isPending} />
          <b dir="ltr">{price}</b>
        </span>
        {side && (
          <span className={styles.market}>
            <Icon name="arrowEnd" size={14} />
            <SpokenText>{t('trade_edit_current')} </SpokenText>
            <LivePrice symbol={record.symbol} digits={digits} side={awaited} className={styles.price} />
            {!isReadOnly && <Levels record={record} />}
          </span>
        )}
      </button>
      {!isReadOnly && (
        <button type="button" className={styles.end} onClick={() => onEnd(record)}>
          <SpokenText>{`${t(isPending ? 'cancel_order_button' : 'close_trade')} ${record.symbol} ${formatNumber(signedVolume(record), { showPlus: true })} ${price} `}</SpokenText>
          {!isPending && (
            <b className={styles.profit}>
              <LiveProfit of={record.id} />
            </b>
          )}
          <Icon name="close" size={20} />
        </button>
      )}
    </div>
  );
});

/** Marks the levels that are set. */
function Levels({ record: { stopLoss, takeProfit } }: Pick<Props, 'record'>) {
  const { t } = useTexts();
  const marks = [takeProfit && t('portfolio_symbol_group_item_tp'), stopLoss && t('portfolio_symbol_group_item_sl')].filter(Boolean);
  return marks.length > 0 && <small>{marks.join(' ')}</small>;
}
