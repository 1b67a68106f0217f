import type { KeyboardEvent } from 'react';

/** The keyboard's own key puts the keyboard away and sends nothing: neither this form nor one that the field's layer lies over. */
export function endTyping(event: KeyboardEvent): void {
  const { target } = event;
  if (event.key !== 'Enter' || event.defaultPrevented || !(target instanceof HTMLInputElement)) return;
  event.preventDefault();
  if (target.type !== 'checkbox' && target.type !== 'radio') target.blur();
}
