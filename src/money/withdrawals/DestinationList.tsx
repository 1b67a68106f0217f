import { Card } from '../../design/controls/Card';
import { Skeleton } from '../../design/controls/Skeleton';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import { IconTile } from '../pieces/IconTile';
import styles from './DestinationList.module.css';
import { destinationIcon } from './destinationIcon';
import { destinationLines } from './destinationLines';
import type { WithdrawalDestination } from './withdrawalDestination';

interface Props {
  readonly destinations: readonly WithdrawalDestination[];
  readonly isDisabled: boolean;
  readonly onChoose: (destination: WithdrawalDestination) => void;
}

/** Where money may go, each with what the client knows it by. */
export function DestinationList({ destinations, isDisabled, onChoose }: Props) {
  const { message } = useTexts();
  return (
    <Card hasNoPadding>
      {destinations.map((destination, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: two accounts at one bank have the same key
          key={index}
          type="button"
          className={styles.row}
          disabled={isDisabled}
          onClick={() => onChoose(destination)}
        >
          <IconTile icon={destinationIcon(destination)} />
          <span className={styles.texts}>
            <strong>{message(destination.title)}</strong>
            {destinationLines(destination, message).map((line) => (
              <small key={line}>{line}</small>
            ))}
          </span>
          <span className={styles.currency}>{destination.currency}</span>
          <Icon name="forward" size={18} />
        </button>
      ))}
    </Card>
  );
}

export function DestinationListSkeleton() {
  return (
    <Card hasNoPadding>
      {[0, 1, 2].map((row) => (
        <div key={row} className={styles.row}>
          <Skeleton width={40} height={40} radius={12} />
          <span className={styles.texts}>
            <Skeleton width={72} height={16} />
            <Skeleton width={150} height={12} />
          </span>
        </div>
      ))}
    </Card>
  );
}
