import type { ReactNode } from 'react';
import styles from './PageSection.module.css';

/** A section with a heading. */
export function PageSection({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  return (
    <section>
      <h2 className={styles.heading}>{title}</h2>
      {children}
    </section>
  );
}
