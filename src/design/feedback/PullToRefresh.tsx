import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Icon } from '../icons/Icon';
import { ToastRoom } from '../toastPlace/ToastRoom';
import styles from './PullToRefresh.module.css';
import { toasts } from './toasts';

interface Props {
  /** The indicator spins until the promise settles. */
  readonly onRefresh: () => unknown;
  readonly children: ReactNode;
}

const enough = 64;

function isAtTop(target: EventTarget | null): boolean {
  for (let element = target instanceof Element ? target : null; element; element = element.parentElement) {
    if (element.scrollTop > 0) return false;
  }
  return true;
}

/** Wraps a scroll area, or lies inside it. Pulling it down from the top refreshes the content. */
export function PullToRefresh({ onRefresh, children }: Props) {
  const area = useRef<HTMLDivElement>(null);
  const refresh = useEffectEvent(onRefresh);
  const [isBusy, setBusy] = useState(false);

  useEffect(() => {
    const element = area.current;
    if (!element || isBusy) return;
    let start: { x: number; y: number } | undefined;
    let pulled = 0;

    const show = (offset: number): void => {
      pulled = offset;
      element.style.setProperty('--pull', `${offset}px`);
      element.style.setProperty('--turn', `${offset * 4}deg`);
      element.dataset.pull = 'pulling';
    };
    const letGo = (): void => {
      pulled = 0;
      element.style.removeProperty('--pull');
      element.style.removeProperty('--turn');
      delete element.dataset.pull;
    };
    const begin = (event: TouchEvent): void => {
      const touch = event.touches[0];
      start = touch && event.touches.length === 1 && isAtTop(event.target) ? { x: touch.clientX, y: touch.clientY } : undefined;
    };
    const move = (event: TouchEvent): void => {
      const touch = event.touches[0];
      if (!start || !touch) return;
      const down = touch.clientY - start.y;
      if (pulled === 0 && (down < 0 || Math.abs(touch.clientX - start.x) > down)) {
        if (Math.abs(down) > 4) start = undefined;
        return;
      }
      if (event.cancelable) event.preventDefault();
      // The resistance grows with the distance.
      show(Math.max(0, 120 * (1 - Math.exp(-down / 160))));
    };
    const end = async (): Promise<void> => {
      start = undefined;
      if (pulled === 0) return;
      const isEnough = pulled >= enough;
      letGo();
      if (!isEnough) return;
      toasts.retry(element);
      setBusy(true);
      try {
        await refresh();
      } finally {
        setBusy(false);
      }
    };
    element.addEventListener('touchstart', begin, { passive: true });
    element.addEventListener('touchmove', move, { passive: false });
    element.addEventListener('touchend', end);
    element.addEventListener('touchcancel', end);
    return () => {
      element.removeEventListener('touchstart', begin);
      element.removeEventListener('touchmove', move);
      element.removeEventListener('touchend', end);
      element.removeEventListener('touchcancel', end);
    };
  }, [isBusy]);

  return (
    <div ref={area} className={styles.area} data-busy={isBusy || undefined}>
      <span className={styles.sign}>
        <Icon name="refresh" size={20} />
      </span>
      <div className={styles.content}>{children}</div>
      <ToastRoom />
    </div>
  );
}
