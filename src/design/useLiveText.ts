import { type RefObject, useCallback } from 'react';
import { useLive } from './useLive';

/** Writes the element's text and what its style goes by. */
type Write = (text: Text, element: HTMLElement) => void;

/** For an element that holds nothing but a text which moves by itself. */
export function useLiveText<Element extends HTMLElement>(
  subscribe: (onChange: () => void) => () => void,
  write: Write,
): RefObject<Element | null> {
  const begin = useCallback(
    (element: Element) => {
      const text = document.createTextNode('');
      element.replaceChildren(text);
      return () => write(text, element);
    },
    [write],
  );
  return useLive(subscribe, begin);
}
