import { delay } from './delay';

/** Counts only time in which the page could have listened: on a slow start its own work takes longer than any store. */
export async function unblockedTimeout(milliseconds: number, isOver = (): boolean => false): Promise<void> {
  const step = 50;
  for (let left = milliseconds; left > 0 && !isOver(); left -= step) await delay(step);
}
