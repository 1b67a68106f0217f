import type { ReactNode } from 'react';
import { classes } from '../classes';
import { Icon, type IconName } from '../icons/Icon';
import { BusyNote } from './BusyNote';
import styles from './Button.module.css';

interface ButtonProps {
  readonly variant?: 'filled' | 'outlined' | 'quiet' | 'text' | 'danger' | undefined;
  /** `large` fills the line; the others are as wide as their text. */
  readonly size?: 'large' | 'medium' | 'small' | undefined;
  readonly icon?: IconName | undefined;
  /** Shows that work is running. The button keeps its size and focus, and ignores presses. */
  readonly isBusy?: boolean | undefined;
  /** A disabled `submit` button can still be pressed: the form then shows what is missing, and submits nothing. */
  readonly isDisabled?: boolean | undefined;
  readonly onPress?: (() => unknown) | undefined;
  readonly type?: 'button' | 'submit' | undefined;
  readonly id?: string | undefined;
  readonly children: ReactNode;
}

export function Button({
  variant = 'filled',
  size = variant === 'text' ? 'medium' : 'large',
  icon,
  isBusy = false,
  isDisabled = false,
  onPress,
  type = 'button',
  id,
  children,
}: ButtonProps) {
  const isWaiting = isDisabled && type === 'submit';
  return (
    <button
      id={id}
      type={type}
      className={classes(styles.button, styles[variant], styles[size], isBusy && styles.busy, isWaiting && styles.waiting)}
      disabled={isDisabled && !isWaiting}
      aria-busy={isBusy || undefined}
      aria-disabled={isBusy || isWaiting || undefined}
      onClick={(event) => {
        if (isBusy) event.preventDefault();
        else onPress?.();
      }}
    >
      <span className={styles.content}>
        {icon && <Icon name={icon} size={20} />}
        <span>{children}</span>
      </span>
      {isBusy && <span className={styles.spinner} />}
      {isBusy && <BusyNote />}
    </button>
  );
}
