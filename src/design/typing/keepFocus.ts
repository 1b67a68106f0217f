import type { MouseEvent } from 'react';

/** A press on the label of a field that is being typed into: the keyboard stays, and nothing counts as left. */
export const keepFocus = (event: MouseEvent): void => event.preventDefault();
