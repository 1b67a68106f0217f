import type { ReactNode } from 'react';
import { Card } from '../../design/cards/Card';
import { Icon } from '../../design/icons/Icon';
import styles from './PaymentCard.module.css';

/** Source and target of a payment. */
export function PaymentCard({ from, to }: { readonly from: ReactNode; readonly to: ReactNode }) {
  return (
    <Card hasNoPadding>
      {from}
      <div className={styles.arrow}>
        <Icon name="arrowDown" size={16} />
      </div>
      {to}
    </Card>
  );
}
