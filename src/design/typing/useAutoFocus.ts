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
    const wait = new AbortController();
    const focus = (): void => {
      wait.abort();
      // The user may have gone on.
      if (document.activeElement === activeElement || document.activeElement?.matches('body, h1')) field.current?.focus();
    };
    const cancel = focusNew(focus, pause);
    // Of a number that is typed at once, the first digits would be lost.
    const onKeyDown = ({ key }: KeyboardEvent): void => {
      if (key.length === 1 && key !== ' ') focus();
    };
    addEventListener('keydown', onKeyDown, { capture: true, signal: wait.signal });
    return () => {
      cancel();
      wait.abort();
    };
  }, []);
}
