import type { ReactNode } from 'react';
import styles from './Fact.module.css';

interface Props {
  readonly label: string;
  /** What the figure stands for more exactly. */
  readonly note?: string | undefined;
  readonly children: ReactNode;
}

/** A figure with its name above it. */
export const Fact = ({ label, note, children }: Props) => (
  <div className={styles.fact}>
    <dt>
      {label} {note && <small>{note}</small>}
    </dt>
    <dd>{children}</dd>
  </div>
);
