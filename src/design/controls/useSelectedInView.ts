import { type RefObject, useEffect, useRef } from 'react';

/**
 * Keeps the selected option of a horizontally scrolling strip in its middle, and lets any mouse wheel scroll it. The strip has to be
 * positioned.
 */
export function useSelectedInView<Strip extends HTMLElement>(selected: string | number, count: number): RefObject<Strip | null> {
  const strip = useRef<Strip>(null);
  const isPlaced = useRef(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice or other options, another place
  useEffect(() => {
    const element = strip.current;
    const option = element?.querySelector<HTMLElement>('[aria-selected="true"], [aria-pressed="true"]');
    if (!element || !option) return;
    const middle = option.offsetLeft + option.offsetWidth / 2 - element.clientWidth / 2;
    element.scrollTo?.({ left: middle, behavior: isPlaced.current ? 'smooth' : 'instant' });
    isPlaced.current = true;
  }, [selected, count]);

  useEffect(() => {
    const element = strip.current;
    // Most mouse wheels turn only up and down.
    const turn = (event: WheelEvent): void => {
      if (!element || event.deltaX !== 0 || event.ctrlKey || !event.cancelable) return;
      const { scrollLeft } = element;
      element.scrollLeft += getComputedStyle(element).direction === 'rtl' ? -event.deltaY : event.deltaY;
      // At its end, the page scrolls.
      if (element.scrollLeft !== scrollLeft) event.preventDefault();
    };
    element?.addEventListener('wheel', turn, { passive: false });
    return () => element?.removeEventListener('wheel', turn);
  }, []);
  return strip;
}
