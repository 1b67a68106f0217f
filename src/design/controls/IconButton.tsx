import { classes } from '../classes';
import { Icon, type IconName } from '../icons/Icon';
import { keepFocus } from '../typing/keepFocus';
import { Badge } from './Badge';
import styles from './IconButton.module.css';
import { usePresses } from './usePresses';

interface Props {
  readonly icon: IconName;
  readonly label: string;
  readonly onPress?: (() => unknown) | undefined;
  readonly onLongPress?: (() => unknown) | undefined;
  readonly size?: number | undefined;
  readonly tone?: 'plain' | 'quiet' | 'primary' | 'tinted' | undefined;
  readonly isDisabled?: boolean | undefined;
  /** The icon rotates and the button ignores presses. */
  readonly isBusy?: boolean | undefined;
  /** For toggles such as a favourite. */
  readonly isPressed?: boolean | undefined;
  /** Opens a sheet to choose from. */
  readonly hasMenu?: boolean | undefined;
  /** Inside a field, which keeps the focus and with it the keyboard. */
  readonly isInField?: boolean | undefined;
  /** Badge, as for unread messages. */
  readonly count?: number | undefined;
}

export function IconButton({
  icon,
  label,
  onPress,
  onLongPress,
  size = 24,
  tone = 'plain',
  isDisabled,
  isBusy = false,
  isPressed,
  hasMenu,
  isInField,
  count = 0,
}: Props) {
  const presses = usePresses(isBusy ? undefined : onPress, onLongPress);
  return (
    <button
      type="button"
      className={classes(styles.button, styles[tone], isBusy && styles.busy)}
      aria-label={count > 0 ? `${label} (${count})` : label}
      aria-pressed={isPressed}
      aria-haspopup={hasMenu ? 'dialog' : undefined}
      aria-busy={isBusy || undefined}
      disabled={isDisabled}
      onMouseDown={isInField ? keepFocus : undefined}
      {...presses}
    >
      <span className={styles.picture}>
        <Icon name={icon} size={size} />
        {count > 0 && (
          <span className={styles.count} aria-hidden="true">
            <Badge count={count} />
          </span>
        )}
      </span>
    </button>
  );
}
