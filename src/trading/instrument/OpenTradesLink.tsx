import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import { OrdersStore } from '../model/ordersStore';
import { LiveProfit } from '../pieces/LiveProfit';
import styles from './OpenTradesLink.module.css';

interface Props {
  readonly symbolName: string;
  readonly onOpen: (pageType: 'trades' | 'orders') => void;
}

/** Open trades and orders of the instrument; hidden if there are none. */
export function OpenTradesLink({ symbolName, onOpen }: Props) {
  const { t } = useTexts();
  const { data } = useValue(useService(OrdersStore).states);
  const trades = data?.trades.find(({ symbol }) => symbol === symbolName)?.records.length ?? 0;
  const waiting = data?.orders.find(({ symbol }) => symbol === symbolName)?.records.length ?? 0;
  if (trades + waiting === 0) return null;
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
