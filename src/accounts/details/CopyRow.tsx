import { IconButton } from '../../design/controls/IconButton';
import styles from './CopyRow.module.css';

interface Props {
  readonly label: string;
  readonly value: string;
  /** Highlighted: the value that users come for. */
  readonly isMain?: boolean;
  readonly onCopy: () => unknown;
}

/** A value to copy. */
export function CopyRow({ label, value, isMain, onCopy }: Props) {
  return (
    <div className={styles.row} data-main={isMain}>
      <dl>
        <dt>{label}</dt>
        <dd>
          <bdi>{value}</bdi>
        </dd>
      </dl>
      <IconButton icon="copy" size={20} tone="tinted" label={`${label}: ${value}`} onPress={onCopy} />
    </div>
  );
}
