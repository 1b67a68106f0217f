import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { classes } from '../classes';
import { closeOnBack } from './backButton';
import styles from './Modal.module.css';
import { addModal } from './openModals';

export interface ModalProps {
  readonly isOpen: boolean;
  /** Called when the person wants it closed: by swipe, the back button, Escape or a tap beside it. */
  readonly onClose: () => void;
  /** Called when it has left the screen. */
  readonly onGone?: (() => void) | undefined;
  readonly children: ReactNode;
}

interface Props extends ModalProps {
  readonly role?: 'dialog' | 'alertdialog';
  readonly label?: string | undefined;
  readonly labelledBy?: string | undefined;
  readonly className?: string | undefined;
  readonly panel: RefObject<HTMLDivElement | null>;
  readonly motion: { readonly from: string; readonly duration: number; readonly easing: string };
}

const isStill = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** A layer over the page. The browser's own modal dialog keeps the focus inside and gives it back. */
export function Modal({ isOpen, onClose, onGone, ...props }: Props) {
  const [isMounted, setMounted] = useState(isOpen);
  const last = useRef(props);
  useEffect(() => {
    if (isOpen) last.current = props;
  });
  if (isOpen && !isMounted) setMounted(true);
  if (!isMounted) return null;
  // What is closing keeps what it showed.
  const leave = (): void => {
    setMounted(false);
    onGone?.();
  };
  return <Layer {...(isOpen ? props : last.current)} isOpen={isOpen} onClose={onClose} onGone={leave} />;
}

function Layer({
  isOpen,
  onClose,
  onGone,
  role,
  label,
  labelledBy,
  className,
  panel,
  motion,
  children,
}: Props & { readonly onGone: () => void }) {
  const dialog = useRef<HTMLDialogElement>(null);
  const close = useRef(onClose);
  const gone = useRef(onGone);
  useEffect(() => {
    close.current = onClose;
    gone.current = onGone;
  });

  useLayoutEffect(() => {
    const element = dialog.current;
    if (!element) return;
    element.showModal();
    (element.querySelector<HTMLElement>('[data-autofocus]') ?? panel.current)?.focus({ preventScroll: true });
    const remove = addModal(element);
    return () => {
      remove();
      element.close();
    };
  }, [panel]);

  useLayoutEffect(() => {
    const element = dialog.current;
    const surface = panel.current;
    if (!element || !surface?.animate) {
      if (!isOpen) gone.current();
      return;
    }
    const timing = { duration: isStill() ? 0 : motion.duration, easing: motion.easing, fill: 'both' } as const;
    if (isOpen) {
      surface.animate(
        { transform: [motion.from, 'none'], opacity: [motion.from === 'translateY(100%)' ? 1 : 0, 1] },
        { ...timing, fill: 'none' },
      );
      element.animate({ opacity: [0, 1] }, { ...timing, fill: 'none', pseudoElement: '::backdrop' });
      return closeOnBack(() => close.current());
    }
    const fade = element.animate({ opacity: [1, 0] }, { ...timing, pseudoElement: '::backdrop' });
    const present = getComputedStyle(surface).transform;
    const leaving = surface.animate(
      { transform: [present, motion.from], opacity: [1, motion.from === 'translateY(100%)' ? 1 : 0] },
      { ...timing, duration: timing.duration * 0.8 },
    );
    leaving.onfinish = () => gone.current();
    return () => {
      leaving.cancel();
      fade.cancel();
    };
  }, [isOpen, panel, motion]);

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard has Escape
    <dialog
      ref={dialog}
      role={role}
      className={classes(styles.modal, className)}
      aria-label={label}
      aria-labelledby={labelledBy}
      inert={!isOpen}
      onCancel={(event) => {
        event.preventDefault();
        if (event.target === event.currentTarget) onClose();
      }}
      onClick={(event) => event.target === event.currentTarget && onClose()}
    >
      {children}
    </dialog>
  );
}
