import { type RefObject, useLayoutEffect } from 'react';

/** Milliseconds after which screen readers have read the new page. */
const pause = 250;

/**
 * Focuses a field that appears. Phones open their keyboard only at once. Screen readers on computers ignore a field that is focused
 * with the arrival of its page, and take what is typed for their own commands.
 */
export function useAutoFocus(field: RefObject<HTMLElement | null>, isWanted = true): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when it appears
  useLayoutEffect(() => {
    if (!isWanted) return;
    if (!matchMedia('(hover: hover)').matches) {
      field.current?.focus();
      return;
    }
    const { activeElement } = document;
    const timer = setTimeout(() => {
      // The user may have gone on.
      if (document.activeElement === activeElement || document.activeElement?.matches('body, h1')) field.current?.focus();
    }, pause);
    return () => clearTimeout(timer);
  }, []);
}
