import styles from './StepDots.module.css';

interface Props {
  readonly count: number;
  /** The present step, from 0. */
  readonly current: number;
  /** As "Step 2 of 4"; without it the marks are only to look at. */
  readonly label?: string | undefined;
}

/** How far a flow has come; the marks fill the line. */
export function StepDots({ count, current, label }: Props) {
  return (
    <div className={styles.steps} {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}>
      {Array.from({ length: count }, (_, index) => index).map((index) => (
        <i key={index} data-done={index <= current || undefined} />
      ))}
    </div>
  );
}
