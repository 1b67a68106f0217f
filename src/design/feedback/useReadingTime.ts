import { type RefObject, useEffect, useEffectEvent } from 'react';

/**
 * Calls `onOver` when a message was readable for that long (ms): while the page is hidden, or the message has the focus, its time
 * stops. A new `message` starts again.
 */
export function useReadingTime(message: unknown, duration: number, element: RefObject<Element | null>, onOver: () => void): void {
  const end = useEffectEvent(onOver);
  // biome-ignore lint/correctness/useExhaustiveDependencies: an equal message has its own time
  useEffect(() => {
    let left = duration;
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
      clearTimeout(timer);
      for (const type of events) document.removeEventListener(type, update);
    };
  }, [message, duration, element]);
}
