import type { ReactNode } from 'react';
import styles from './Facts.module.css';

interface Props {
  /** Rows without a value are left out. */
  readonly rows: readonly (readonly [name: ReactNode, value: ReactNode])[];
}

/** A list of labels and values. */
export function Facts({ rows }: Props) {
  const known = rows.filter(([, value]) => value);
  if (known.length === 0) return null;
  return (
    <dl className={styles.facts} data-rows>
      {known.map(([name, value], index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: facts never move
        <div key={index}>
          <dt>{name}</dt>
          <dd>
            <bdi>{value}</bdi>
          </dd>
        </div>
      ))}
    </dl>
  );
}
