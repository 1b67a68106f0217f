import { Card } from '../../design/controls/Card';
import { ListRow } from '../../design/controls/ListRow';
import { Skeleton } from '../../design/controls/Skeleton';

/** The place of the ways on which money can come or go. */
export const WaysSkeleton = () => (
  <Card hasNoPadding>
    {[0, 1, 2].map((row) => (
      <ListRow
        key={row}
        start={<Skeleton width={40} height={40} radius={12} />}
        title={<Skeleton width="50%" />}
        subtitle={<Skeleton width="70%" height={12} />}
      />
    ))}
  </Card>
);
