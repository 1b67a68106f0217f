import { Copies } from '../../design/cards/Copies';
import { Skeleton } from '../../design/controls/Skeleton';
import styles from './ChartSkeleton.module.css';

/** Axes of a chart that is still loading. */
export function ChartSkeleton() {
  return (
    <div className={styles.chart} aria-hidden="true">
      <Copies count={6}>
        <div className={styles.line}>
          <Skeleton width={46} height={10} />
        </div>
      </Copies>
    </div>
  );
}
