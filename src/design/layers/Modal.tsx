import { type ReactNode, type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { classes } from '../classes';
import { addModal } from '../openModals';
import { closeOnBack } from './backButton';
import { guardNew, guardSecondTap } from './guardSecondTap';
import styles from './Modal.module.css';

export interface ModalProps {
  readonly isOpen: boolean;
  /** Called when the user wants to close it: by swipe, the back button, Escape or a tap outside. */
  readonly onClose: () => void;
  /** Called when the closing animation has ended. */
  readonly onGone?: (() => void) | undefined;
  readonly children: ReactNode;
}

interface Props extends ModalProps {
  readonly label?: string | undefined;
  readonly labelledBy?: string | undefined;
  readonly className?: string | undefined;
  readonly panel: RefObject<HTMLDivElement | null>;
  readonly motion: { readonly from: string; readonly duration: number; readonly easing: string };
}

const belowScreen = 'translateY(100%)';
export const fromBelow = { from: belowScreen, duration: 320, easing: 'cubic-bezier(0.32, 0.72, 0, 1)' };

const isStill = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** A layer over the page, based on the native modal dialog, which traps and returns the focus. */
export function Modal({ isOpen, onClose, onGone, ...props }: Props) {
  const [isMounted, setMounted] = useState(isOpen);
  const last = useRef(props);
  useEffect(() => {
    if (isOpen) last.current = props;
  });
  if (isOpen && !isMounted) setMounted(true);
  if (!isMounted) return null;
  // Keeps its content during the closing animation.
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
  label,
  labelledBy,
  className,
  panel,
  motion,
  children,
}: Props & { readonly onGone: () => void }) {
  const dialog = useRef<HTMLDialogElement>(null);
  const isPressedBeside = useRef(false);
  /** False while React hides the layer, which keeps its state. */
  const isShown = useRef(false);
  const close = useEffectEvent(onClose);
  const gone = useEffectEvent(onGone);

  useLayoutEffect(() => {
    const element = dialog.current;
    const surface = panel.current;
    if (!element || !surface) return;
    const duration = isStill() ? 0 : motion.duration;
    const { easing } = motion;
    const away = { transform: motion.from, opacity: motion.from === belowScreen ? 1 : 0 };

    if (isOpen) {
      isShown.current = true;
      element.showModal();
      (element.querySelector<HTMLElement>('[data-autofocus]') ?? element).focus({ preventScroll: true });
      guardNew(element);
      surface.animate?.([away, { transform: 'none', opacity: 1 }], { duration, easing });
      element.animate?.({ opacity: [0, 1] }, { duration, pseudoElement: '::backdrop' });
      const remove = addModal(element);
      const release = closeOnBack(() => close());
      return () => {
        isShown.current = false;
        release();
        remove();
        element.close();
      };
    }

    if (!surface.animate || !element.showPopover) {
      gone();
      return;
    }
    // The page below is usable and focused again while the layer fades out.
    element.showPopover();
    const fade = element.animate({ opacity: [1, 0] }, { duration, fill: 'forwards', pseudoElement: '::backdrop' });
    const leaving = surface.animate([{ transform: getComputedStyle(surface).transform, opacity: 1 }, away], {
      duration: duration * 0.8,
      easing,
      fill: 'forwards',
    });
    leaving.onfinish = () => {
      guardSecondTap();
      gone();
    };
    return () => {
      fade.cancel();
      leaving.cancel();
      element.hidePopover();
    };
  }, [isOpen, panel, motion]);

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard has Escape
    <dialog
      ref={dialog}
      className={classes(styles.modal, className)}
      aria-label={label}
      aria-labelledby={labelledBy}
      popover="manual"
      // It gets the focus itself: an element inside would be introduced with all of its contents.
      tabIndex={-1}
      inert={!isOpen}
      onCancel={(event) => {
        event.preventDefault();
        if (event.target === event.currentTarget) onClose();
      }}
      onClose={({ target, currentTarget }) => {
        // A browser lets a page refuse only one close request in a row, so a layer that has to stay is opened again.
        if (isShown.current && target === currentTarget && !currentTarget.open) currentTarget.showModal();
      }}
      onPointerDown={(event) => {
        isPressedBeside.current = event.target === event.currentTarget;
      }}
      // Ignores presses that began inside, as when text is selected.
      onClick={(event) => event.target === event.currentTarget && isPressedBeside.current && onClose()}
    >
      {children}
    </dialog>
  );
}
