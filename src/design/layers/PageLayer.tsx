import { useRef } from 'react';
import { fromBelow, Modal, type ModalProps } from './Modal';
import styles from './PageLayer.module.css';

interface Props extends ModalProps {
  readonly label: string | undefined;
}

/** A full-screen layer. The page below keeps its state, including typed text. */
export function PageLayer({ children, ...modal }: Props) {
  const panel = useRef<HTMLDivElement>(null);
  return (
    <Modal {...modal} panel={panel} motion={fromBelow}>
      <div ref={panel} className={styles.panel} tabIndex={-1}>
        {children}
      </div>
    </Modal>
  );
}
