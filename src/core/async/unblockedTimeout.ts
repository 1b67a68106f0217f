import { delay } from './delay';

/**
 * A timeout that does not count time during which the main thread was blocked: a slow start must not make the database look
 * dead.
 */
export async function unblockedTimeout(milliseconds: number, isOver = (): boolean => false): Promise<void> {
  const step = 50;
  for (let left = milliseconds; left > 0 && !isOver(); left -= step) await delay(step);
}
