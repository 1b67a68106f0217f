import { type FocusEvent, useEffect, useRef } from 'react';
import { focusPageTitle } from './focusPageTitle';

/**
 * For a list whose rows may go away with the focus: the keyboard and screen readers then continue from the page's title. Returns the
 * `onFocus` of the element around the rows.
 */
export function useFocusKeeper(): (event: FocusEvent) => void {
  const focused = useRef<Element>(undefined);
  useEffect(() => {
    // A sheet that is open gives the focus back first.
    if (focused.current?.isConnected !== false || document.activeElement?.closest('dialog')) return;
    focused.current = undefined;
    focusPageTitle();
  });
  return ({ target }) => {
    focused.current = target;
  };
}
