import { type ReactNode, useId } from 'react';
import { Icon } from '../icons/Icon';
import styles from './Checkbox.module.css';

interface Props {
  /** What is agreed to; may hold links. */
  readonly children: ReactNode;
  readonly value: boolean;
  readonly onChange: (value: boolean) => void;
  readonly name?: string | undefined;
  readonly error?: string | undefined;
  /** Nothing goes on without it. */
  readonly isRequired?: boolean | undefined;
}

export function Checkbox({ children, value, onChange, name, error, isRequired }: Props) {
  const id = useId();
  return (
    <div>
      <label className={styles.row} data-wrong={error ? true : undefined}>
        <input
          type="checkbox"
          name={name}
          checked={value}
          required={isRequired}
          aria-invalid={error ? true : undefined}
          aria-describedby={error ? id : undefined}
          onChange={(event) => onChange(event.target.checked)}
        />
        <span className={styles.mark}>{value && <Icon name="check" size={16} />}</span>
        <span className={styles.text}>{children}</span>
      </label>
      {error && (
        <p id={id} className={styles.error} aria-live="polite">
          {error}
        </p>
      )}
    </div>
  );
}
