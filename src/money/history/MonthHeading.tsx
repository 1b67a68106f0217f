import { Icon } from '../../design/icons/Icon';
import { formatDate } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import styles from './MonthHeading.module.css';

interface Props {
  readonly month: Date;
  /** Only this month is shown; a press shows all of them again. */
  readonly isOnly: boolean;
  readonly onPress: (month: Date) => void;
}

export function MonthHeading({ month, isOnly, onPress }: Props) {
  const { t } = useTexts();
  const name = formatDate(month, 'monthYear');
  return (
    <h2 className={styles.heading}>
      <button
        type="button"
        className={styles.month}
        data-only={isOnly || undefined}
        aria-haspopup={isOnly ? undefined : 'dialog'}
        aria-label={`${name}, ${t(isOnly ? 'label_clear' : 'date_picker_title')}`}
        onClick={() => onPress(month)}
      >
        {name}
        <Icon name={isOnly ? 'close' : 'chevronDown'} size={16} />
      </button>
    </h2>
  );
}
