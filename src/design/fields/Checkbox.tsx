import { type ReactNode, useId } from 'react';
import { Icon } from '../icons/Icon';
import styles from './Checkbox.module.css';
import type { ChoiceProps } from './choiceProps';
import { SpokenError } from './SpokenError';

interface Props extends ChoiceProps<ReactNode> {
  /** The form cannot be submitted without the tick. */
  readonly isRequired?: boolean | undefined;
}

/** The label may contain links. */
export function Checkbox({ label, value, onChange, name, error, isRequired, isDisabled }: Props) {
  const id = useId();
  return (
    <div>
      <label className={styles.row} data-wrong={error ? true : undefined}>
        <input
          type="checkbox"
          name={name}
          checked={value}
          aria-required={isRequired}
          disabled={isDisabled || !onChange}
          aria-invalid={error ? true : undefined}
          aria-describedby={error ? id : undefined}
          onChange={(event) => onChange?.(event.target.checked)}
        />
        <span className={styles.mark}>{value && <Icon name="check" size={16} />}</span>
        <span className={styles.text}>{label}</span>
      </label>
      {error && (
        <p id={id} className={styles.error}>
          {error}
        </p>
      )}
      <SpokenError error={error} />
    </div>
  );
}
