import { Card } from '../../design/cards/Card';
import { Copies } from '../../design/cards/Copies';
import { ListRow } from '../../design/cards/ListRow';
import { Skeleton } from '../../design/controls/Skeleton';

/** Placeholder for payment methods. */
export const WaysSkeleton = () => (
  <Card hasNoPadding>
    <Copies count={3}>
      <ListRow
        start={<Skeleton width={40} height={40} radius={12} />}
        title={<Skeleton width="50%" />}
        subtitle={<Skeleton width="70%" height={12} />}
      />
    </Copies>
  </Card>
);
