import type { CSSProperties } from 'react';
import { classes } from '../../design/classes';
import styles from './CodeIndicator.module.css';
import { codeLength } from './codeLength';

interface Props {
  readonly label: string;
  /** Number of typed digits. */
  readonly filled: number;
  readonly isWrong?: boolean;
  readonly isShaking?: boolean;
  /** The complete code is being checked. */
  readonly isBusy?: boolean;
}

const positions = Array.from({ length: codeLength }, (_, i) => i);

/** Shows how many digits are typed, never which. */
export function CodeIndicator({ label, filled, isWrong, isShaking, isBusy }: Props) {
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={codeLength}
      aria-valuenow={filled}
      aria-valuetext={`${filled}/${codeLength}`}
      className={classes(styles.indicator, isWrong && styles.wrong, isShaking && styles.shaking, isBusy && styles.busy)}
      style={{ '--filled': filled } as CSSProperties}
    >
      <span className={styles.bar} />
      {positions.map((position) => (
        <span key={position} className={classes(styles.dot, position < filled && styles.filled)} />
      ))}
    </div>
  );
}
