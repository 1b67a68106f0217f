import type { ReactNode } from 'react';
import { classes } from '../classes';
import { Icon } from '../icons/Icon';
import { keepFocus } from '../typing/keepFocus';
import styles from './FieldFrame.module.css';
import { SpokenError } from './SpokenError';

/** Common props of all fields. `form.field(…)` provides most of them. */
export interface FieldProps {
  readonly label: string;
  readonly name?: string | undefined;
  readonly error?: string | undefined;
  readonly hint?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  readonly onFocus?: (() => void) | undefined;
  readonly onBlur?: (() => void) | undefined;
}

interface FrameProps extends Pick<FieldProps, 'label' | 'error' | 'hint' | 'isDisabled'> {
  readonly id: string;
  readonly start?: ReactNode;
  readonly end?: ReactNode;
  readonly children: ReactNode;
}

/** The box around an input: label, elements on both sides, and the error or hint below. */
export function FieldFrame({ id, label, error, hint, isDisabled, start, end, children }: FrameProps) {
  return (
    <div className={styles.field}>
      <div className={classes(styles.box, error && styles.wrong, isDisabled && styles.disabled)}>
        {start}
        <div className={styles.middle}>
          <label className={styles.label} htmlFor={id} onMouseDown={keepFocus}>
            {label}
          </label>
          {children}
        </div>
        {end}
        {error && (
          <span className={styles.alert}>
            <Icon name="alert" size={20} />
          </span>
        )}
      </div>
      <p id={`${id}-note`} className={classes(styles.note, error && styles.error)}>
        {error || hint}
      </p>
      <SpokenError label={label} error={error?.trim()} />
    </div>
  );
}
