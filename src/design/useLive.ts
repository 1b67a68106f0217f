import { type RefObject, useLayoutEffect, useRef } from 'react';
import { whileVisible } from './whileVisible';

/**
 * For values that change all the time, such as prices: writes directly into the DOM while the element is visible, without
 * rendering. `begin` prepares the element and returns the function that writes; it runs on every change, so it has to be
 * fast. Keep the identity of both functions (`useCallback`).
 */
export function useLive<Element extends HTMLElement>(
  subscribe: (onChange: () => void) => () => void,
  begin: (element: Element) => () => void,
): RefObject<Element | null> {
  const place = useRef<Element>(null);
  useLayoutEffect(() => {
    const element = place.current;
    if (!element) return;
    const update = begin(element);
    update();
    return whileVisible(element, () => {
      update();
      return subscribe(update);
    });
  }, [subscribe, begin]);
  return place;
}
