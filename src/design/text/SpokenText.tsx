import type { ReactNode } from 'react';
import styles from './SpokenText.module.css';

interface Props {
  /** `alert` is announced at once. */
  readonly role?: 'alert' | undefined;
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
