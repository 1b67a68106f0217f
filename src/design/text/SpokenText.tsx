import type { ReactNode } from 'react';
import styles from './SpokenText.module.css';

interface Props {
  /** `alert`: said aloud as soon as it is there. */
  readonly role?: 'alert' | undefined;
  readonly children: ReactNode;
}

/** For those who listen; what is on screen says it to everybody who sees. */
export function SpokenText({ role, children }: Props) {
  return (
    <span className={styles.text} role={role}>
      {children}
    </span>
  );
}
