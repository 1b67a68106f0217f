import { type ReactNode, useEffect, useState } from 'react';
import { guardNew } from '../layers/guardSecondTap';
import styles from './Fold.module.css';

interface Props {
  readonly id?: string | undefined;
  readonly isOpen: boolean;
  readonly children: ReactNode;
}

/** As in the style sheet. */
const duration = 200;

/** Opens and closes its content in 200 ms. Closed content is not rendered. */
export function Fold({ id, isOpen, children }: Props) {
  const [isRendered, setRendered] = useState(isOpen);
  if (isOpen && !isRendered) setRendered(true);
  useEffect(() => {
    if (isOpen) return;
    const timer = setTimeout(() => setRendered(false), duration);
    return () => clearTimeout(timer);
  }, [isOpen]);
  return (
    <div id={id} className={styles.fold} data-open={isOpen || undefined} inert={!isOpen}>
      <div ref={isOpen ? guardNew : undefined}>{isRendered && children}</div>
    </div>
  );
}
