import { type RefObject, useEffect, useEffectEvent } from 'react';

/** Milliseconds that are left for messages which have moved to another page or sheet. */
const remaining = new WeakMap<object, number>();

/**
 * Calls `onOver` when a message was readable for that long (ms): while the page is hidden, or the message has the focus, its time
 * stops. An equal message that follows has its own time.
 */
export function useReadingTime(message: object, duration: number, element: RefObject<Element | null>, onOver: () => void): void {
  const end = useEffectEvent(onOver);
  useEffect(() => {
    let left = remaining.get(message) ?? duration;
    let since = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = (): void => {
      if (timer !== undefined) left -= performance.now() - since;
      clearTimeout(timer);
      timer = undefined;
    };
    const update = (): void => {
      stop();
      if (document.hidden || element.current?.contains(document.activeElement)) return;
      since = performance.now();
      timer = setTimeout(end, left);
    };
    update();
    const events = ['visibilitychange', 'focusin', 'focusout'] as const;
    for (const type of events) document.addEventListener(type, update);
    return () => {
      stop();
      remaining.set(message, left);
      for (const type of events) document.removeEventListener(type, update);
    };
  }, [message, duration, element]);
}
