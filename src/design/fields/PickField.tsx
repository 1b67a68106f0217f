import type { ReactNode } from 'react';
import { Icon, type IconName } from '../icons/Icon';
import { FieldFrame } from './FieldFrame';
import styles from './PickField.module.css';

interface Props {
  readonly id: string;
  readonly label: string;
  /** What is chosen; empty for nothing yet. */
  readonly text: string;
  readonly onPress: () => void;
  readonly start?: ReactNode;
  readonly icon?: IconName | undefined;
  readonly error?: string | undefined;
  readonly hint?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  readonly onFocus?: (() => void) | undefined;
  readonly onBlur?: (() => void) | undefined;
}

/** Looks like a text field and opens a choice: the whole box is the button. */
export function PickField({ id, label, text, onPress, start, icon = 'chevronDown', error, hint, isDisabled, onFocus, onBlur }: Props) {
  return (
    <FieldFrame
      id={id}
      label={label}
      error={error}
      hint={hint}
      isDisabled={isDisabled}
      start={start && <span className={styles.start}>{start}</span>}
      end={
        <span className={styles.arrow}>
          <Icon name={icon} size={20} />
        </span>
      }
    >
      <button
        id={id}
        type="button"
        className={styles.button}
        aria-haspopup="dialog"
        aria-label={text ? `${label}: ${text}` : label}
        aria-describedby={`${id}-note`}
        disabled={isDisabled}
        onClick={onPress}
        onFocus={onFocus}
        onBlur={onBlur}
      >
        {text}
      </button>
    </FieldFrame>
  );
}
