import type { ReactNode } from 'react';
import { Icon } from '../icons/Icon';
import styles from './ListRow.module.css';

interface Props {
  readonly title: ReactNode;
  readonly subtitle?: ReactNode;
  readonly start?: ReactNode;
  readonly end?: ReactNode;
  readonly onPress?: (() => unknown) | undefined;
  /** Shows an arrow: the row opens another page. */
  readonly hasArrow?: boolean | undefined;
  readonly isDisabled?: boolean | undefined;
  readonly tone?: 'plain' | 'danger' | undefined;
}

export function ListRow({ title, subtitle, start, end, onPress, hasArrow, isDisabled, tone = 'plain' }: Props) {
  const content = (
    <>
      {start && <span className={styles.start}>{start}</span>}
      <span className={styles.texts}>
        <span className={styles.title}>{title}</span>
        {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
      </span>
      {end && <span className={styles.end}>{end}</span>}
      {hasArrow && (
        <span className={styles.arrow}>
          <Icon name="forward" size={20} />
        </span>
      )}
    </>
  );
  return onPress ? (
    <button type="button" className={styles.row} data-tone={tone} disabled={isDisabled} onClick={onPress}>
      {content}
    </button>
  ) : (
    <div className={styles.row} data-tone={tone}>
      {content}
    </div>
  );
}
