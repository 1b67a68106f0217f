import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startRepeating } from './startRepeating';

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

test('a held press repeats faster and faster, and stops on release', () => {
  const calls: string[] = [];
  const press = (name: string): (() => void) => startRepeating((count) => calls.push(`${name}${count} ${Date.now()}`));

  const release = press('a');
  vi.advanceTimersByTime(1900);
  release();
  expect(calls).toEqual(['a1 0', 'a2 500', 'a3 920', 'a4 1260', 'a5 1520', 'a6 1700', 'a7 1800', 'a8 1900']);

  // Pressed again before the first press's last delay is over.
  calls.length = 0;
  press('b')();
  press('c');
  vi.advanceTimersByTime(600);
  expect(calls).toEqual(['b1 1900', 'c1 1900', 'c2 2400']);
});

test('a step that ends the press is the last one', () => {
  let count = 0;
  const stop = startRepeating(() => {
    count++;
    if (count === 2) stop();
  });
  vi.advanceTimersByTime(5000);
  expect(count).toBe(2);
});
