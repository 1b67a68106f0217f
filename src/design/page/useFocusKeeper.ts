import { type FocusEvent, useEffect, useRef } from 'react';
import { openModals } from '../openModals';
import { focusPageTitle } from './focusPageTitle';

/**
 * For a list whose rows may go away with the focus: the keyboard and screen readers then continue from the page's title. Returns the
 * `onFocus` of the element around the rows.
 */
export function useFocusKeeper(): (event: FocusEvent) => void {
  const focused = useRef<Element>(undefined);
  useEffect(() => {
    if (focused.current?.isConnected !== false) return;
    focused.current = undefined;
    const sheet = openModals.value.at(-1);
    if (!sheet) {
      focusPageTitle();
      return;
    }
    // It has the focus until it closes, and keeps it if there is nothing to return it to.
    const leave = (): void => {
      const { activeElement } = document;
      if (activeElement instanceof HTMLElement && sheet.contains(activeElement)) activeElement.blur();
      focusPageTitle();
    };
    sheet.addEventListener('close', leave, { once: true });
  });
  return ({ target }) => {
    focused.current = target;
  };
}
