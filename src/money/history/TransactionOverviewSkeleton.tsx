import { Skeleton } from '../../design/controls/Skeleton';
import styles from './TransactionOverview.module.css';

export const TransactionOverviewSkeleton = () => (
  <div aria-hidden="true">
    <div className={styles.head}>
      <Skeleton width={72} height={72} radius={36} />
      <p className={styles.amount}>
        <Skeleton width={144} height={44} />
      </p>
      <p className={styles.status}>
        <Skeleton width={128} height={18} />
      </p>
    </div>
    <Skeleton height={264} radius={20} />
  </div>
);
