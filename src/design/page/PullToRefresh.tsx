import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Icon } from '../icons/Icon';
import styles from './PullToRefresh.module.css';

interface Props {
  /** The sign turns until the promise ends; without one it goes at once. */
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

/** Around what scrolls, or inside it: pulled down from the top, the content is fetched anew. */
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
      // The further it is pulled, the heavier it gets.
      show(Math.max(0, 120 * (1 - Math.exp(-down / 160))));
    };
    const end = async (): Promise<void> => {
      start = undefined;
      if (pulled === 0) return;
      const isEnough = pulled >= enough;
      letGo();
      if (!isEnough) return;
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
    </div>
  );
}
