import type { ReactNode } from 'react';
import { Icon } from '../icons/Icon';
import styles from './Notice.module.css';

interface Props {
  readonly children: ReactNode;
  /** A button that leads to what helps. */
  readonly action?: ReactNode;
}

/** A warning inside a form, for as long as it holds. */
export function Notice({ children, action }: Props) {
  return (
    <div className={styles.notice} role="alert">
      <Icon name="warning" size={20} />
      <p>{children}</p>
      {action}
    </div>
  );
}
