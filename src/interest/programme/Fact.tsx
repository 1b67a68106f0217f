import type { ReactNode } from 'react';
import styles from './Fact.module.css';

interface Props {
  readonly label: string;
  /** Explanation of the value. */
  readonly note?: string | undefined;
  readonly children: ReactNode;
}

/** A value with its label above. */
export const Fact = ({ label, note, children }: Props) => (
  <div className={styles.fact}>
    <dt>
      {label} {note && <small>{note}</small>}
    </dt>
    <dd>{children}</dd>
  </div>
);
