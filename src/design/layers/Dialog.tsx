import { type ReactNode, useId, useRef } from 'react';
import styles from './Dialog.module.css';
import { Modal, type ModalProps } from './Modal';

interface Props extends ModalProps {
  readonly title?: string | undefined;
  readonly label?: string | undefined;
  /** Buttons below the content. */
  readonly actions?: ReactNode;
}

const motion = { from: 'translateY(24px) scale(0.96)', duration: 250, easing: 'cubic-bezier(0.42, 0, 0.58, 1)' };

/** A card in the centre of the screen, for a question that blocks everything else. */
export function Dialog({ title, label, actions, isOpen, onClose, onGone, children }: Props) {
  const id = useId();
  const panel = useRef<HTMLDivElement>(null);
  return (
    <Modal
      isOpen={isOpen}
      onClose={onClose}
      onGone={onGone}
      panel={panel}
      motion={motion}
      className={styles.place}
      {...(title ? { labelledBy: id } : { label })}
    >
      <div ref={panel} className={styles.card}>
        {title && (
          <h2 id={id} className={styles.title}>
            {title}
          </h2>
        )}
        <div className={styles.content}>{children}</div>
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
    </Modal>
  );
}
