import type { ReactNode } from 'react';
import styles from './Strip.module.css';

interface Props {
  readonly tone?: 'plain' | 'error' | undefined;
  /** Mostly over in a moment: only what lasts moves the content below. */
  readonly isPassing?: boolean | undefined;
  readonly children: ReactNode;
}

/** One line across the page, above its content, for as long as something holds. */
export function Strip({ tone = 'plain', isPassing, children }: Props) {
  return (
    <p className={styles.strip} role="status" data-strip data-tone={tone} data-passing={isPassing}>
      {children}
    </p>
  );
}
