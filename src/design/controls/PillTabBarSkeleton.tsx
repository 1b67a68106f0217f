import styles from './PillTabBar.module.css';
import { Skeleton } from './Skeleton';

const widths = [112, 78, 80, 118];

/** Reserves the space of tabs, so that the layout does not shift when they load. */
export function PillTabBarSkeleton() {
  return (
    <div className={styles.bar} aria-hidden="true">
      <div className={styles.strip}>
        {widths.map((width) => (
          <span key={width} className={styles.tab}>
            <Skeleton width={width} height={34} radius={17} />
          </span>
        ))}
      </div>
    </div>
  );
}
