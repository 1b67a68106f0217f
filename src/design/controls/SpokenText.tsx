import type { ReactNode } from 'react';
import styles from './SpokenText.module.css';

interface Props {
  readonly as?: 'span' | 'h1' | undefined;
  /** `alert`: said aloud as soon as it is there. */
  readonly role?: 'alert' | undefined;
  readonly children: ReactNode;
}

/** For those who listen; what is on screen says it to everybody who sees. */
export function SpokenText({ as: Element = 'span', role, children }: Props) {
  return (
    <Element className={styles.text} role={role}>
      {children}
    </Element>
  );
}
