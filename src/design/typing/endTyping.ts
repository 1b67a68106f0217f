import type { KeyboardEvent } from 'react';
import { isOfInputMethod } from './isOfInputMethod';

/** The keyboard's submit key only closes the keyboard, and submits neither this form nor one below the field's layer. */
export function endTyping(event: KeyboardEvent): void {
  const { target } = event;
  if (event.key !== 'Enter' || isOfInputMethod(event) || event.defaultPrevented || !(target instanceof HTMLInputElement)) return;
  event.preventDefault();
  if (target.type === 'checkbox' || target.type === 'radio') return;
  target.blur();
  // On a computer the user goes on from here, and screen readers read the field again with its error.
  if (matchMedia('(hover: hover)').matches) target.focus();
}
