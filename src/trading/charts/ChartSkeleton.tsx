import { Skeleton } from '../../design/controls/Skeleton';
import styles from './ChartSkeleton.module.css';

const lines = [1, 2, 3, 4, 5, 6];

/** The scale of a chart whose candles are still on their way. */
export function ChartSkeleton() {
  return (
    <div className={styles.chart} aria-hidden="true">
      {lines.map((line) => (
        <div key={line} className={styles.line}>
          <Skeleton width={46} height={10} />
        </div>
      ))}
    </div>
  );
}
