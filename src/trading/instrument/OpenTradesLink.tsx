import { useState } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import { HeldInstruments } from '../model/heldInstruments';
import { LiveProfit } from '../pieces/LiveProfit';
import styles from './OpenTradesLink.module.css';

interface Props {
  readonly symbolName: string;
  readonly onOpen: (pageType: 'trades' | 'orders') => void;
}

/** Open trades and orders of the instrument; without any room if there were none. */
export function OpenTradesLink({ symbolName, onOpen }: Props) {
  const { t } = useTexts();
  const held = useValue(useService(HeldInstruments).current);
  const trades = held?.trades[symbolName] ?? 0;
  const waiting = held?.orders[symbolName] ?? 0;
  // The room stays when the last trade is closed, so that the controls of the chart do not move under the finger.
  const [hasRoom, setRoom] = useState(false);
  if (trades + waiting > 0 && !hasRoom) setRoom(true);
  if (!hasRoom) return null;
  return (
    <div className={styles.held}>
      {trades > 0 && (
        <button type="button" className={styles.link} onClick={() => onOpen('trades')}>
          {t('portfolio_tabbar_trade')} <b>{trades}</b>
          <LiveProfit of={symbolName} />
          <Icon name="forward" size={16} />
        </button>
      )}
      {waiting > 0 && (
        <button type="button" className={styles.link} onClick={() => onOpen('orders')}>
          {t('portfolio_tabbar_orders')} <b>{waiting}</b>
          <Icon name="forward" size={16} />
        </button>
      )}
    </div>
  );
}
