import { useId } from 'react';
import styles from './SegmentSwitch.module.css';

interface Props<Value extends string> {
  readonly options: readonly { readonly value: Value; readonly label: string }[];
  readonly value: Value;
  readonly onChange: (value: Value) => void;
  /** For screen readers. */
  readonly label?: string | undefined;
  /** Fits beside a title. */
  readonly isSmall?: boolean | undefined;
}

/** Two or three options side by side. */
export function SegmentSwitch<Value extends string>({ options, value, onChange, label, isSmall }: Props<Value>) {
  const name = useId();
  const index = options.findIndex((option) => option.value === value);
  return (
    <div
      className={styles.track}
      role="radiogroup"
      aria-label={label}
      data-small={isSmall || undefined}
      style={{ '--count': options.length, '--index': Math.max(0, index) }}
    >
      <span className={styles.thumb} />
      {options.map((option) => (
        <label key={option.value} className={styles.option}>
          <input type="radio" name={name} value={option.value} checked={option.value === value} onChange={() => onChange(option.value)} />
          <span>{option.label}</span>
        </label>
      ))}
    </div>
  );
}
