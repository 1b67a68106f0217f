import { type ReactNode, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useValue } from '../../core/state/useHolder';
import { guardSecondTap } from '../layers/guardSecondTap';
import { openModals } from '../openModals';
import { followBars } from './followBars';
import styles from './MessageHost.module.css';

/** Shows its content below the header of whatever is open, dialogs included. */
export function MessageHost({ children }: { readonly children: ReactNode }) {
  const dialog = useValue(openModals).at(-1);
  const host = useRef<HTMLDivElement>(null);
  const [hasArrived, setArrived] = useState(false);

  useEffect(() => {
    const element = host.current;
    if (!element) return;
    // The latest popover lies on top. Older iPhones have none: there the position in the document is enough.
    element.showPopover?.();
    const leaveBars = followBars(element, dialog ?? document.body);
    return () => {
      leaveBars();
      element.hidePopover?.();
    };
  }, [dialog]);

  return createPortal(
    // A press closes the message, and a second tap would hit what was below it.
    <div
      ref={host}
      className={styles.host}
      popover="manual"
      data-arrived={hasArrived || undefined}
      onAnimationEnd={() => setArrived(true)}
      onClickCapture={guardSecondTap}
    >
      {children}
    </div>,
    // Inside the topmost dialog, as nothing outside it can be pressed.
    dialog ?? document.body,
  );
}
