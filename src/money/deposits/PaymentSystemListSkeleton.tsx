import { PillTabBarSkeleton } from '../../design/controls/PillTabBarSkeleton';
import { WaysSkeleton } from '../pieces/WaysSkeleton';
import styles from './PaymentSystemList.module.css';

export const PaymentSystemListSkeleton = () => (
  <div className={styles.list}>
    <div className={styles.tabs}>
      <PillTabBarSkeleton />
    </div>
    <WaysSkeleton />
  </div>
);
