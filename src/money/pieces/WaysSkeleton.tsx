import { Card } from '../../design/cards/Card';
import { Copies } from '../../design/cards/Copies';
import { ListRow } from '../../design/cards/ListRow';
import { Skeleton } from '../../design/controls/Skeleton';
import styles from './WaysSkeleton.module.css';

/** Placeholder for payment methods, as high as most of them. */
export const WaysSkeleton = () => (
  <div data-ways-loading>
    <Card hasNoPadding>
      <Copies count={3}>
        <ListRow
          start={<Skeleton width={40} height={40} radius={12} />}
          title={
            <span className={styles.lines}>
              <Skeleton width="50%" height={14} />
              <Skeleton width="70%" height={12} />
              <Skeleton width="40%" height={12} />
            </span>
          }
        />
      </Copies>
    </Card>
  </div>
);
