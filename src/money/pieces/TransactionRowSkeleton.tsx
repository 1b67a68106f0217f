import { Skeleton } from '../../design/controls/Skeleton';
import styles from './TransactionRow.module.css';

export const TransactionRowSkeleton = () => (
  <div className={styles.row} aria-hidden="true">
    <Skeleton width={36} height={36} radius={18} />
    <span className={styles.what}>
      <Skeleton width="60%" />
      <Skeleton width="40%" height={12} />
    </span>
    <Skeleton width={64} />
  </div>
);
