import { Skeleton } from '../../design/controls/Skeleton';
import styles from './QuoteListSkeleton.module.css';

const rows = Array.from({ length: 15 }, (_, index) => index);

export function QuoteListSkeleton() {
  return (
    <div className={styles.list}>
      {rows.map((row) => (
        <div key={row} className={styles.row}>
          <Skeleton width={36} height={36} radius="50%" />
          <div className={styles.texts}>
            <Skeleton width={72} height={14} />
            <Skeleton width="90%" height={11} />
          </div>
          <Skeleton height={36} />
          <Skeleton height={36} />
        </div>
      ))}
    </div>
  );
}
