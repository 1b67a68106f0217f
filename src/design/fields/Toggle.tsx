import styles from './Toggle.module.css';

interface Props {
  readonly label: string;
  readonly isOn: boolean;
  /** Without it the switch cannot be moved. */
  readonly onChange?: ((isOn: boolean) => unknown) | undefined;
  readonly isDisabled?: boolean | undefined;
}

/** The switch alone; its label is for screen readers, the row beside it shows it. */
export function Toggle({ label, isOn, onChange, isDisabled }: Props) {
  return (
    <button
      type="button"
      role="switch"
      className={styles.toggle}
      aria-checked={isOn}
      aria-label={label}
      disabled={isDisabled || !onChange}
      onClick={() => onChange?.(!isOn)}
    >
      <span className={styles.track} />
    </button>
  );
}
