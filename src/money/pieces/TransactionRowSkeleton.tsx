import { Skeleton } from '../../design/controls/Skeleton';
import styles from './TransactionRow.module.css';

export const TransactionRowSkeleton = () => (
  <div className={styles.row} aria-hidden="true">
    <Skeleton width={40} height={40} radius={20} />
    <span className={styles.what}>
      <Skeleton width="60%" />
      <Skeleton width="40%" height={12} />
    </span>
    <Skeleton width={64} />
  </div>
);
