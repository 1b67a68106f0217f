import { Skeleton } from '../../design/controls/Skeleton';
import { TransactionRowSkeleton } from '../pieces/TransactionRowSkeleton';
import styles from './HistoryList.module.css';
import { headingHeight } from './historyMonths';

const rows = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i', 'j'];

export const HistorySkeleton = () => (
  <div aria-hidden="true">
    <div className={styles.placeholder} style={{ height: headingHeight }}>
      <Skeleton width={88} height={20} />
    </div>
    <div className={styles.card}>
      {rows.map((row) => (
        <TransactionRowSkeleton key={row} />
      ))}
    </div>
  </div>
);
