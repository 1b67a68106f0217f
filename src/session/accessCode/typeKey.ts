import type { Key } from './DigitKeyboard';

/** Text after a key press, up to `longest` characters. */
export const typeKey = (typed: string, key: Key, longest: number): string =>
  key === 'delete' ? typed.slice(0, -1) : (typed + key).slice(0, longest);
