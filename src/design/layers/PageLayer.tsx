import { useRef } from 'react';
import { fromBelow, Modal, type ModalProps } from './Modal';
import styles from './PageLayer.module.css';

interface Props extends ModalProps {
  readonly label: string | undefined;
  /** Browsers ignore taps on an external page that has just moved: a layer with one appears in place. */
  readonly isStill?: boolean;
}

const fading = { from: 'none', duration: 200, easing: 'ease-out' };

/** A full-screen layer. The page below keeps its state, including typed text. */
export function PageLayer({ isStill = false, children, ...modal }: Props) {
  const panel = useRef<HTMLDivElement>(null);
  return (
    <Modal {...modal} panel={panel} motion={isStill ? fading : fromBelow}>
      <div ref={panel} className={styles.panel}>
        {children}
      </div>
    </Modal>
  );
}
