import { memo, useId } from 'react';
import { sum } from '../../core/decimal';
import { Fold } from '../../design/cards/Fold';
import { Icon } from '../../design/icons/Icon';
import { signedVolume } from '../model/orderRules';
import type { SymbolGroup } from '../model/portfolio';
import type { TradingSymbol } from '../model/symbols/symbol';
import type { TradeRecord } from '../model/tradingHub';
import { LiveProfit } from '../pieces/LiveProfit';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import { SymbolIcon } from '../pieces/SymbolIcon';
import { OrderRow } from './OrderRow';
import styles from './SymbolGroupCard.module.css';

interface Props {
  readonly group: SymbolGroup;
  readonly kind: 'trades' | 'orders';
  /** Undefined if the instrument list is missing or does not contain it. */
  readonly symbol: TradingSymbol | undefined;
  readonly isExpanded: boolean;
  readonly isReadOnly: boolean;
  readonly onToggle: (symbol: string) => void;
  readonly onOpen: (record: TradeRecord) => void;
  readonly onEnd: (record: TradeRecord) => void;
}

export const SymbolGroupCard = memo(function SymbolGroupCard({ group, kind, symbol, isExpanded, onToggle, ...row }: Props) {
  const id = useId();
  const { symbol: name, records } = group;
  const digits = symbol?.digits ?? records[0]?.digits ?? 5;
  return (
    <section className={styles.card} data-symbol={name}>
      <button type="button" className={styles.header} aria-expanded={isExpanded} aria-controls={id} onClick={() => onToggle(name)}>
        <SymbolIcon name={name} symbol={symbol} />
        <span className={styles.name}>
          <b>{name}</b>
          <SignedVolumeChip volume={sum(records.map(signedVolume))} isOutlined={kind === 'orders'} />
        </span>
        {kind === 'trades' && (
          <b className={styles.profit}>
            <LiveProfit of={name} />
          </b>
        )}
        <Icon name="chevronDown" size={20} className={styles.arrow} />
      </button>
      <Fold id={id} isOpen={isExpanded}>
        {records.map((record) => (
          <OrderRow key={record.id} record={record} digits={digits} {...row} />
        ))}
      </Fold>
    </section>
  );
});
