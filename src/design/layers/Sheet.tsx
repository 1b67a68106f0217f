import { type ReactNode, useCallback, useEffectEvent, useId, useRef } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { ToastPlace } from '../toastPlace/ToastPlace';
import { ToastRoom } from '../toastPlace/ToastRoom';
import { followFinger } from './followFinger';
import { fromBelow, Modal, type ModalProps } from './Modal';
import styles from './Sheet.module.css';

interface Props extends ModalProps {
  readonly title?: string | undefined;
  /** For screen readers, if the sheet has no title. */
  readonly label?: string | undefined;
  /** Stays in place while the content scrolls. */
  readonly footer?: ReactNode;
  /** Always as high as possible: a search must not change the sheet's height. */
  readonly isTall?: boolean | undefined;
}

export function Sheet({ title, label, footer, isTall, isOpen, onClose, onGone, children }: Props) {
  const id = useId();
  const panel = useRef<HTMLDivElement>(null);
  return (
    <Modal isOpen={isOpen} onClose={onClose} onGone={onGone} panel={panel} motion={fromBelow} {...(title ? { labelledBy: id } : { label })}>
      <Panel panel={panel} onClose={onClose} isTall={isTall}>
        {title && (
          <h2 id={id} className={styles.title} data-handle>
            {title}
          </h2>
        )}
        <div className={styles.content} data-scrolls>
          {children}
          <ToastRoom />
        </div>
        <ToastPlace />
        {footer && <div className={styles.footer}>{footer}</div>}
      </Panel>
    </Modal>
  );
}

interface PanelProps {
  readonly panel: { current: HTMLDivElement | null };
  readonly onClose: () => void;
  readonly isTall: boolean | undefined;
  readonly children: ReactNode;
}

function Panel({ panel, onClose, isTall, children }: PanelProps) {
  const { t } = useTexts();
  const close = useEffectEvent(onClose);
  const attach = useCallback(
    (element: HTMLDivElement | null) => {
      panel.current = element;
      return element ? followFinger(element, () => close()) : undefined;
    },
    [panel],
  );
  return (
    <div ref={attach} className={styles.panel} data-tall={isTall || undefined}>
      <button type="button" className={styles.grab} aria-label={t('label_close')} data-handle onClick={onClose} />
      {children}
    </div>
  );
}
