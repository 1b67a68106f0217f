import { type ReactNode, useEffect, useRef } from 'react';
import { Icon } from '../icons/Icon';
import { guardSecondTap } from '../layers/guardSecondTap';
import styles from './Notice.module.css';

interface Props {
  readonly children: ReactNode;
  /** A button that leads to a solution. */
  readonly action?: ReactNode;
  /** Appears after a press, and scrolls into view. */
  readonly isReply?: boolean;
}

/** A warning inside a form. */
export function Notice({ children, action, isReply = false }: Props) {
  const notice = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!isReply) return;
    // A second tap on the same button would confirm what nobody has read.
    guardSecondTap();
    notice.current?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, [isReply]);
  return (
    <div ref={notice} className={styles.notice} role="alert">
      <Icon name="warning" size={20} />
      <p>{children}</p>
      {action}
    </div>
  );
}
