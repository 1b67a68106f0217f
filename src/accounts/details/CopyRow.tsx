import { IconButton } from '../../design/controls/IconButton';
import { useTexts } from '../../l10n/useTexts';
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
  const { t } = useTexts();
  return (
    <div className={styles.row} data-main={isMain}>
      <dl>
        <dt>{label}</dt>
        <dd>
          <bdi>{value}</bdi>
        </dd>
      </dl>
      <IconButton icon="copy" size={20} tone="tinted" label={`${t('label_copy')} ${label}: ${value}`} onPress={onCopy} />
    </div>
  );
}
