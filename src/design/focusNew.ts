/**
 * Focuses an element that has just appeared. Phones open their keyboard only at once. Screen readers on computers ignore an element that
 * is focused with the arrival of its page: it has to wait for some milliseconds. Returns how to cancel that.
 */
export function focusNew(focus: () => void, pause: number): () => void {
  if (!matchMedia('(hover: hover)').matches) {
    focus();
    return () => undefined;
  }
  const cancel = (): void => {
    clearTimeout(timer);
    removeEventListener('keydown', hurry, true);
  };
  const finish = (): void => {
    cancel();
    focus();
  };
  // Some type at once: the character goes to what has the focus after this event. Input methods do not say which one it is.
  // Chromium sends an event without a key when it fills in a saved password.
  const hurry = ({ key }: Partial<KeyboardEvent>): void => {
    if (key?.length === 1 || key === 'Process') finish();
  };
  const timer = setTimeout(finish, pause);
  addEventListener('keydown', hurry, true);
  return cancel;
}
