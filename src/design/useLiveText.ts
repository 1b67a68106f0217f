import { type RefObject, useCallback } from 'react';
import { useLive } from './useLive';

/** Writes the text, and the attributes that its style depends on. */
type Write = (text: Text, element: HTMLElement) => void;

/** For an element that contains nothing but a text which changes all the time. */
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
