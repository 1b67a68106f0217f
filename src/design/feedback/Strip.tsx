import type { ReactNode } from 'react';
import styles from './Strip.module.css';

/** One line across the page, above its content, for as long as something holds. */
export function Strip({ tone = 'plain', children }: { readonly tone?: 'plain' | 'error' | undefined; readonly children: ReactNode }) {
  return (
    <p className={styles.strip} role="status" data-tone={tone}>
      {children}
    </p>
  );
}
