import { type RefObject, useLayoutEffect, useRef } from 'react';
import { whileSeen } from './whileSeen';

/** Writes the element's text and what its style goes by. Called at each change of the source, so it must be quick. */
type Write = (text: Text, element: HTMLElement) => void;

/**
 * For text that moves by itself, as prices do: it is written straight into the page while it can be seen, and nothing around it renders.
 * Both functions keep their identity as long as they do the same (`useCallback`).
 */
export function useLiveText<Element extends HTMLElement>(
  subscribe: (onChange: () => void) => () => void,
  write: Write,
): RefObject<Element | null> {
  const place = useRef<Element>(null);
  useLayoutEffect(() => {
    const element = place.current;
    if (!element) return;
    const text = element.appendChild(document.createTextNode(''));
    const update = (): void => write(text, element);
    update();
    const stop = whileSeen(element, () => {
      update();
      return subscribe(update);
    });
    return () => {
      stop();
      text.remove();
    };
  }, [subscribe, write]);
  return place;
}
