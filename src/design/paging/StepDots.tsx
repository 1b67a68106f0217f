import styles from './StepDots.module.css';

interface Props {
  readonly count: number;
  /** The present step, from 0. */
  readonly current: number;
}

/** How far a flow has come; the marks fill the line. */
export function StepDots({ count, current }: Props) {
  return (
    <div className={styles.steps} aria-hidden="true">
      {Array.from({ length: count }, (_, index) => index).map((index) => (
        <i key={index} data-done={index <= current || undefined} />
      ))}
    </div>
  );
}
