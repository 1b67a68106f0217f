import type { ReactNode } from 'react';
import { Icon } from '../icons/Icon';
import styles from './Notice.module.css';

interface Props {
  readonly children: ReactNode;
  /** A button that leads to a solution. */
  readonly action?: ReactNode;
}

/** A warning inside a form. */
export function Notice({ children, action }: Props) {
  return (
    <div className={styles.notice} role="alert">
      <Icon name="warning" size={20} />
      <p>{children}</p>
      {action}
    </div>
  );
}
