import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from 'react';

/** Chooses the largest font size at which the text fits its box. `onTooLong`: it does not fit at any size. */
export function useFittingText(text: string, sizes: readonly number[], onTooLong?: () => void): RefObject<HTMLElement | null> {
  const box = useRef<HTMLElement>(null);
  const reject = useEffectEvent(() => onTooLong?.());
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text, another size
  useLayoutEffect(() => {
    const { current: element } = box;
    if (!element) return;
    for (const size of sizes) {
      element.style.fontSize = `${size}px`;
      if (element.scrollWidth <= element.clientWidth && element.scrollHeight <= element.clientHeight) return;
    }
    reject();
  }, [text, sizes]);
  return box;
}
