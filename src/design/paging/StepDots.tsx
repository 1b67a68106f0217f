import styles from './StepDots.module.css';

interface Props {
  readonly count: number;
  /** Current step, starting at 0. */
  readonly current: number;
}

/** Progress of a process with several steps. */
export function StepDots({ count, current }: Props) {
  return (
    <div className={styles.steps} aria-hidden="true">
      {Array.from({ length: count }, (_, index) => index).map((index) => (
        <i key={index} data-done={index <= current || undefined} />
      ))}
    </div>
  );
}
