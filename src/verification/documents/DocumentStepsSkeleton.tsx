/*
 * Placeholder blocks for a heading, one open step and one closed step, built with the style
 * classes of the real list so that both share their layout rules.
 */
import { Skeleton } from '../../design/controls/Skeleton';
import styles from './DocumentSteps.module.css';

export function DocumentStepsSkeleton() {
  return (
    <>
      <div className={styles.heading}>
        <Skeleton width="70%" height={28} />
      </div>
      <div className={styles.step}>
        <Skeleton width={32} height={32} radius={16} />
        <Skeleton width="50%" />
        <div className={styles.documents}>
          <Skeleton height={168} radius={20} />
        </div>
      </div>
      <div className={styles.step}>
        <Skeleton width={32} height={32} radius={16} />
        <Skeleton width="40%" />
      </div>
    </>
  );
}
