import { Card } from '../../design/cards/Card';
import { Skeleton } from '../../design/controls/Skeleton';
import styles from './DepositFormSkeleton.module.css';

export function DepositFormSkeleton() {
  return (
    <>
      <Card>
        <div className={styles.amounts}>
          <Skeleton width={110} height={14} />
          <Skeleton width={150} height={40} />
          <Skeleton height={36} radius={10} />
          <Skeleton width={90} height={14} />
          <Skeleton width={130} height={28} />
        </div>
      </Card>
      <Skeleton height={54} radius={12} />
      <Skeleton height={54} radius={12} />
    </>
  );
}
