import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pressAndRepeat } from './pressAndRepeat';

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

/** Moves 3 px every 40 ms, as a finger that pulls slowly. */
const pull = (distance: number): readonly (readonly [number, number])[] =>
  Array.from({ length: distance / 3 }, (_, index) => [40, (index + 1) * 3]);

test.each([
  ['a tap makes one step when the finger is lifted', [[60, 0]], [60]],
  ['a resting finger makes one after a moment, then repeats it', [[1000, 1]], [400, 900]],
  ['a slow pull makes none', pull(60), []],
  ['a finger that rests before it pulls makes none', [[300, 0], ...pull(60)], []],
  [
    'a quick swipe makes none',
    [
      [16, 17],
      [16, 0],
    ],
    [],
  ],
  [
    'a trembling finger makes one',
    [
      [16, 12],
      [16, 0],
    ],
    [32],
  ],
  [
    'a finger that moves away ends the repetition and takes back its steps',
    [
      [950, 0],
      [16, 16],
      [900, 16],
    ],
    [400, 900, 'taken back'],
  ],
  [
    'a finger that slips after a longer rest only ends the repetition',
    [
      [1100, 0],
      [16, 16],
      [900, 16],
    ],
    [400, 900],
  ],
] as const)('%s', (_, moves, steps) => {
  const seen: unknown[] = [];
  const press = pressAndRepeat(
    () => seen.push(Date.now()),
    () => seen.push('taken back'),
    { clientX: 0, clientY: 0 },
  );
  for (const [time, clientY] of moves) {
    vi.advanceTimersByTime(time);
    press.move({ clientX: 0, clientY });
  }
  press.release();
  vi.advanceTimersByTime(2000);
  expect(seen).toEqual(steps);
});
