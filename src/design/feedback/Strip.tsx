import type { ReactNode } from 'react';
import styles from './Strip.module.css';

interface Props {
  readonly tone?: 'plain' | 'error' | undefined;
  /** For one short line that comes and goes by itself: it moves nothing, and presses reach what it covers. */
  readonly isFloating?: boolean | undefined;
  readonly children: ReactNode;
}

/** A line across the page, above its content, as long as a condition holds. */
export function Strip({ tone = 'plain', isFloating, children }: Props) {
  return (
    <p className={styles.strip} role="status" data-strip data-tone={tone} data-floating={isFloating}>
      {children}
    </p>
  );
}
