import { Copies } from '../../design/cards/Copies';
import { Skeleton } from '../../design/controls/Skeleton';
import styles from './QuoteListSkeleton.module.css';

export function QuoteListSkeleton() {
  return (
    <div className={styles.list}>
      <Copies count={15}>
        <div className={styles.row}>
          <Skeleton width={36} height={36} radius="50%" />
          <Skeleton width={72} height={14} />
          <Skeleton height={30} />
          <Skeleton height={30} />
          <Skeleton width="60%" height={11} />
        </div>
      </Copies>
    </div>
  );
}
