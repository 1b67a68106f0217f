import { type RefObject, useLayoutEffect } from 'react';
import { focusNew } from '../focusNew';

/** Milliseconds. Longer than the title of the page needs, so that screen readers read both. */
const pause = 250;

/** Focuses a field when it appears. */
export function useAutoFocus(field: RefObject<HTMLElement | null>, isWanted = true): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when it appears
  useLayoutEffect(() => {
    if (!isWanted) return;
    const { activeElement } = document;
    return focusNew(() => {
      // The user may have gone on.
      if (document.activeElement === activeElement || document.activeElement?.matches('body, h1')) field.current?.focus();
    }, pause);
  }, []);
}
