import type { ReactNode } from 'react';
import { Illustration, type IllustrationName } from '../icons/Illustration';
import styles from './EmptyView.module.css';

interface Props {
  readonly illustration?: IllustrationName | undefined;
  readonly title?: string | undefined;
  readonly text?: string | undefined;
  /** What to do next: a button. */
  readonly action?: ReactNode;
}

/** In place of content that is not there. */
export function EmptyView({ illustration = 'empty', title, text, action }: Props) {
  return (
    <div className={styles.view}>
      <Illustration name={illustration} size={96} />
      {title && <h2 className={styles.title}>{title}</h2>}
      {text && <p className={styles.text}>{text}</p>}
      {action && <div className={styles.action}>{action}</div>}
    </div>
  );
}
