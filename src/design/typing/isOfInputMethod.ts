import type { KeyboardEvent } from 'react';

/**
 * The key ends a composition, such as a Chinese word. Safari sends it after the end, so `isComposing` is false there. No other key
 * has this code.
 */
export const isOfInputMethod = ({ keyCode }: KeyboardEvent): boolean => keyCode === 229;
