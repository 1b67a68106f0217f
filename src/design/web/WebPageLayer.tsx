import { useRef } from 'react';
import { Modal } from '../feedback/Modal';
import { WebPage, type WebPageProps } from './WebPage';
import styles from './WebPageLayer.module.css';

const motion = { from: 'translateY(100%)', duration: 320, easing: 'cubic-bezier(0.32, 0.72, 0, 1)' };

/** A page of the web over the present one, which stays as it is, with all that was typed. Without a page nothing is there. */
export function WebPageLayer({ page, onGone }: { readonly page: WebPageProps | undefined; readonly onGone?: () => void }) {
  const panel = useRef<HTMLDivElement>(null);
  return (
    <Modal
      isOpen={page !== undefined}
      onClose={() => page?.onEnd(false)}
      onGone={onGone}
      panel={panel}
      motion={motion}
      label={page && URL.canParse(page.url) ? new URL(page.url).host : undefined}
    >
      <div ref={panel} className={styles.panel} tabIndex={-1}>
        {page && <WebPage key={page.url} {...page} />}
      </div>
    </Modal>
  );
}
