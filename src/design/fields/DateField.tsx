import { type MouseEvent, useId } from 'react';
import { Icon } from '../icons/Icon';
import styles from './DateField.module.css';
import { FieldFrame, type FieldProps } from './FieldFrame';

interface Props extends FieldProps {
  /** As `2030-05-17`; empty for none. */
  readonly value: string;
  readonly onChange: (day: string) => void;
  /** First and last valid day, in the same format. */
  readonly min?: string | undefined;
  readonly max?: string | undefined;
  readonly placeholder?: string | undefined;
}

/** Opens the browser's date picker from anywhere in the box. */
export function DateField({ label, value, onChange, min, max, placeholder, name, error, hint, onFocus, onBlur, isDisabled }: Props) {
  const id = useId();

  const openCalendar = (event: MouseEvent<HTMLInputElement>): void => {
    try {
      event.currentTarget.showPicker();
      // Otherwise Firefox closes it with the same click: on Android always, elsewhere above its own, hidden symbol.
      event.preventDefault();
    } catch {
      // Without the picker the date can still be typed.
    }
  };

  return (
    <FieldFrame
      {...{ id, label, error, hint, isDisabled }}
      end={
        <label htmlFor={id} className={styles.icon}>
          <Icon name="calendar" size={20} />
        </label>
      }
    >
      <span className={styles.text} data-empty={value === '' || undefined}>
        {value || placeholder}
      </span>
      <input
        id={id}
        className={styles.input}
        type="date"
        name={name}
        value={value}
        min={min}
        max={max}
        disabled={isDisabled}
        aria-invalid={error ? true : undefined}
        aria-describedby={`${id}-note`}
        onClick={openCalendar}
        onChange={(event) => onChange(event.target.value)}
        onFocus={onFocus}
        onBlur={onBlur}
      />
    </FieldFrame>
  );
}
