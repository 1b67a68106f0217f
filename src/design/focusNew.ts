/**
 * Focuses an element that has just appeared. Phones open their keyboard only at once. Screen readers on computers ignore an element that
 * is focused with the arrival of its page: it has to wait for some milliseconds. Returns how to cancel that.
 */
export function focusNew(focus: () => void, pause: number): () => void {
  if (!matchMedia('(hover: hover)').matches) {
    focus();
    return () => undefined;
  }
  const timer = setTimeout(focus, pause);
  return () => clearTimeout(timer);
}
