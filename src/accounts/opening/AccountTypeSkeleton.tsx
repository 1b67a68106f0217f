import { Facts } from '../../design/cards/Facts';
import { Skeleton } from '../../design/controls/Skeleton';
import styles from './AccountTypeCard.module.css';
import own from './AccountTypeSkeleton.module.css';

const lines = ['100%', '92%', '60%'];
const terms = [96, 84, 104, 92];

export function AccountTypeSkeleton() {
  return (
    <div className={own.place}>
      <div className={styles.card}>
        <div className={own.head}>
          <Skeleton height="100%" radius={0} />
        </div>
        <div className={styles.body}>
          <div className={own.text}>
            {lines.map((width) => (
              <Skeleton key={width} width={width} height={14} />
            ))}
          </div>
          <Facts rows={terms.map((width) => [<Skeleton key={width} width={width} />, <Skeleton key="value" width={56} />])} />
          <Skeleton height={48} radius={12} />
        </div>
      </div>
    </div>
  );
}
