import type { ReactNode } from 'react';
import styles from './Strip.module.css';

interface Props {
  readonly tone?: 'plain' | 'error' | undefined;
  /** Usually gone in a moment: it covers the content, and moves it only if it stays. */
  readonly isPassing?: boolean | undefined;
  readonly children: ReactNode;
}

/** A line across the page, above its content, as long as a condition holds. */
export function Strip({ tone = 'plain', isPassing, children }: Props) {
  return (
    <p className={styles.strip} role="status" data-strip data-tone={tone} data-passing={isPassing}>
      {children}
    </p>
  );
}
