import { type RefObject, useLayoutEffect, useRef } from 'react';
import { whileVisible } from './whileVisible';

/**
 * For what moves by itself, as prices do: it is written straight into the page while it can be seen, and nothing around it renders.
 * `begin` prepares the element and gives what writes into it, called at each change of the source: it must be quick.
 * Both functions keep their identity as long as they do the same (`useCallback`).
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
