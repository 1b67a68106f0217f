import { memo } from 'react';
import { Icon } from '../../design/icons/Icon';
import { SpokenText } from '../../design/text/SpokenText';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { isPendingType, sideOf, signedVolume } from '../model/orderRules';
import type { QuoteBook } from '../model/quotes/quoteBook';
import type { TradeRecord } from '../model/tradingHub';
import { LiveProfit, type ProfitLook } from '../pieces/LiveProfit';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import styles from './OrderRow.module.css';
import { PriceLine } from './PriceLine';

interface Props {
  readonly record: TradeRecord;
  readonly digits: number;
  readonly look: ProfitLook;
  readonly quotes: QuoteBook;
  readonly isReadOnly: boolean;
  readonly onOpen: (record: TradeRecord) => void;
  /** Closes a trade or deletes an order. */
  readonly onEnd: (record: TradeRecord) => void;
}

export const OrderRow = memo(function OrderRow({ record, digits, look, quotes, isReadOnly, onOpen, onEnd }: Props) {
  const { t } = useTexts();
  const isPending = isPendingType(record.type);
  const side = sideOf(record.type);
  return (
    <div className={styles.row}>
      <button type="button" className={styles.open} onClick={() => onOpen(record)}>
        <span className={styles.volume}>
          <SignedVolumeChip volume={signedVolume(record)} isOutlined={isPending} />
        </span>
        <span className={styles.prices}>
          <b dir="ltr">@{formatPrice(record.price, record.digits ?? digits)}</b>
          {side && <PriceLine symbol={record.symbol} digits={digits} side={side} quotes={quotes} />}
        </span>
      </button>
      {!isReadOnly && (
        <button type="button" className={styles.end} onClick={() => onEnd(record)}>
          <SpokenText>{`${t(isPending ? 'cancel_order_button' : 'close_trade')} ${record.id} `}</SpokenText>
          <Marks record={record} />
          {!isPending && (
            <b className={styles.profit}>
              <LiveProfit of={record.id} look={look} />
            </b>
          )}
          <Icon name="close" size={18} />
        </button>
      )}
    </div>
  );
});

/** Which stops are set, the higher price on top. */
function Marks({ record: { type, stopLoss, takeProfit } }: Pick<Props, 'record'>) {
  const { t } = useTexts();
  const marks = [takeProfit?.gt(0) && t('portfolio_symbol_group_item_tp'), stopLoss?.gt(0) && t('portfolio_symbol_group_item_sl')];
  if (!marks.some(Boolean)) return null;
  const [above, below] = sideOf(type) === 'buy' ? marks : marks.reverse();
  return (
    <span className={styles.marks}>
      <span>{above}</span>
      <span>{below}</span>
    </span>
  );
}
