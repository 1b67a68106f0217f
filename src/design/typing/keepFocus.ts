import type { MouseEvent } from 'react';

/** Keeps the focus, and with it the keyboard, when the label of the focused field is pressed. */
export const keepFocus = (event: MouseEvent): void => event.preventDefault();
