/*
 * Turns a list of actions into buttons inside a Sheet, followed by a separate cancel button.
 * Whether it is open is up to the caller: each button here calls onClose, and the caller must then
 * set isOpen to false.
 */
import { useTexts } from '../../l10n/useTexts';
import { classes } from '../classes';
import { Icon, type IconName } from '../icons/Icon';
import styles from './ActionSheet.module.css';
import { Sheet } from './Sheet';

interface SheetAction {
  /**
   * Also the React key, so no two actions of a sheet may share a text. The first one names the
   * sheet if there is no label.
   */
  readonly text: string;
  readonly icon?: IconName | undefined;
  readonly isDanger?: boolean | undefined;
  /**
   * Without it, a press just closes the sheet.
   */
  readonly onPress?: (() => unknown) | undefined;
}

interface Props {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly actions: readonly SheetAction[];
  readonly label?: string | undefined;
}

/** A list of actions. A press closes the sheet before the action runs. */
export function ActionSheet({ isOpen, onClose, actions, label }: Props) {
  const { t } = useTexts();
  return (
    <Sheet isOpen={isOpen} onClose={onClose} label={label ?? actions[0]?.text}>
      <div className={styles.actions}>
        {actions.map(({ text, icon, isDanger, onPress }) => (
          <button
            key={text}
            type="button"
            className={classes(styles.action, isDanger && styles.danger)}
            onClick={() => {
              // With the order reversed, an action that opens another layer through the same state
              // would be undone at once by onClose.
              onClose();
              onPress?.();
            }}
          >
            {icon && <Icon name={icon} />}
            {text}
          </button>
        ))}
      </div>
      <button type="button" className={classes(styles.action, styles.cancel)} onClick={onClose}>
        {t('button_title_cancel')}
      </button>
    </Sheet>
  );
}
