import { useRef } from 'react';
import { fromBelow, Modal, type ModalProps } from './Modal';
import styles from './PageLayer.module.css';

interface Props extends ModalProps {
  readonly label: string | undefined;
}

/** A whole page over the present one, which stays as it is, with all that was typed. */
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
