import type { ReactNode } from 'react';
import styles from './Card.module.css';

interface Props {
  readonly children: ReactNode;
  /** For rows that reach from edge to edge and have their own padding. */
  readonly hasNoPadding?: boolean | undefined;
  readonly title?: string | undefined;
}

export function Card({ children, hasNoPadding, title }: Props) {
  return (
    <section className={styles.card} data-bare={hasNoPadding || undefined}>
      {title && <h2 className={styles.title}>{title}</h2>}
      {children}
    </section>
  );
}
