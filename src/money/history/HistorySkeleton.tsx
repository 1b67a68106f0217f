import { Copies } from '../../design/cards/Copies';
import { Skeleton } from '../../design/controls/Skeleton';
import { TransactionRowSkeleton } from '../pieces/TransactionRowSkeleton';
import styles from './HistoryList.module.css';
import { headingHeight } from './historyMonths';

export const HistorySkeleton = ({ hasHeading = true }: { readonly hasHeading?: boolean }) => (
  <div aria-hidden="true">
    {hasHeading && (
      <div className={styles.placeholder} style={{ height: headingHeight }}>
        <Skeleton width={88} height={20} />
      </div>
    )}
    <div className={styles.card}>
      <Copies count={10}>
        <TransactionRowSkeleton />
      </Copies>
    </div>
  </div>
);
