import type { ReactNode } from 'react';
import styles from './SpokenText.module.css';

interface Props {
  /** Both announce a text that changes, `alert` at once. */
  readonly role?: 'status' | 'alert' | undefined;
  readonly children: ReactNode;
}

/** A text only for screen readers. */
export function SpokenText({ role, children }: Props) {
  return (
    <span className={styles.text} role={role}>
      {children}
    </span>
  );
}
