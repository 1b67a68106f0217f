import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Chooses the largest font size at which the text fits its box. */
export function useFittingText(text: string, sizes: readonly number[]): RefObject<HTMLElement | null> {
  const box = useRef<HTMLElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text, another size
  useLayoutEffect(() => {
    const { current: element } = box;
    if (!element) return;
    for (const size of sizes) {
      element.style.fontSize = `${size}px`;
      if (element.scrollWidth <= element.clientWidth && element.scrollHeight <= element.clientHeight) return;
    }
  }, [text, sizes]);
  return box;
}
