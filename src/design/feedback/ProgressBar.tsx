import styles from './ProgressBar.module.css';

interface Props {
  /** From 0 to 1. */
  readonly value: number;
  readonly label: string;
}

/** Progress of something that takes a known amount of work. */
export const ProgressBar = ({ value, label }: Props) => <progress className={styles.bar} value={value} aria-label={label} />;
