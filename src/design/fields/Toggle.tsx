import type { ChoiceProps } from './choiceProps';
import styles from './Toggle.module.css';

/** Only the switch. The label is for screen readers; the row around it shows its own text. */
export function Toggle({ label, value, onChange, name, error, isDisabled }: ChoiceProps<string>) {
  return (
    <button
      type="button"
      role="switch"
      name={name}
      className={styles.toggle}
      aria-checked={value}
      aria-label={error ? `${label}: ${error}` : label}
      data-wrong={error ? true : undefined}
      disabled={isDisabled || !onChange}
      onClick={() => onChange?.(!value)}
    >
      <span className={styles.track} />
    </button>
  );
}
