import { useTexts } from '../../l10n/useTexts';
import { IconTile } from '../pieces/IconTile';
import styles from './DestinationDetails.module.css';
import { destinationIcon } from './destinationIcon';
import type { WithdrawalDestination } from './withdrawalDestination';

/** All details of a destination, so that the user can check them. */
export function DestinationDetails({ destination }: { readonly destination: WithdrawalDestination }) {
  const { message } = useTexts();
  const { parameters, title } = destination;
  return (
    <div className={styles.details}>
      <IconTile icon={destinationIcon(destination)} />
      {parameters.length === 0 ? (
        <strong className={styles.title}>{message(title)}</strong>
      ) : (
        <dl className={styles.list}>
          {parameters.map(({ title, value }) => (
            <div key={`${title.l10NKey} ${title.defaultValue}`}>
              <dt>{message(title)}</dt>
              <dd dir="auto">{value}</dd>
            </div>
          ))}
        </dl>
      )}
    </div>
  );
}
