import { Card } from '../../design/cards/Card';
import { LateNote } from '../../design/controls/LateNote';
import { Skeleton } from '../../design/controls/Skeleton';
import styles from './AmountSkeleton.module.css';

/** Shown while the limits are loading. */
export function AmountSkeleton() {
  return (
    <>
      <LateNote />
      <Card>
        <div className={styles.skeleton}>
          <Skeleton width={120} height={14} />
          <Skeleton width={160} height={40} />
        </div>
      </Card>
    </>
  );
}
