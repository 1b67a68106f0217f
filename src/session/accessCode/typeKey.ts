import type { Key } from './DigitKeyboard';

/** What stands there after a key press; nothing is longer than `longest`. */
export const typeKey = (typed: string, key: Key, longest: number): string =>
  key === 'delete' ? typed.slice(0, -1) : (typed + key).slice(0, longest);
