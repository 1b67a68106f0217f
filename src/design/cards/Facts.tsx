import type { ReactNode } from 'react';
import styles from './Facts.module.css';

interface Props {
  /** What there is nothing to say of is left out. */
  readonly rows: readonly (readonly [name: ReactNode, value: ReactNode])[];
}

/** What there is to know of something, line by line: names are quiet, what they stand for is not. */
export function Facts({ rows }: Props) {
  const known = rows.filter(([, value]) => value);
  if (known.length === 0) return null;
  return (
    <dl className={styles.facts}>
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
