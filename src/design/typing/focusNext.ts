import type { KeyboardEvent } from 'react';
import { isOfInputMethod } from './isOfInputMethod';

const reachable = 'input:enabled:not([type=radio], [inert] *)';

/** The keyboard's "next" key focuses the next field. After the last one it submits the form. */
export function focusNext(event: KeyboardEvent<HTMLInputElement>): void {
  const input = event.currentTarget;
  if (event.key !== 'Enter' || isOfInputMethod(event) || input.enterKeyHint !== 'next') return;
  const fields = [...(input.form?.querySelectorAll<HTMLInputElement>(reachable) ?? [])];
  const next = fields[fields.indexOf(input) + 1];
  if (!next) return;
  event.preventDefault();
  next.focus();
}
