// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { followFinger } from './followFinger';

const path = (time: number, distance: number): readonly (readonly [time: number, y: number])[] =>
  Array.from({ length: 10 }, (_, index) => [time / 10, (distance * (index + 1)) / 10]);

it.each([
  ['a quick flick', path(140, 140), true],
  ['a flick after a rest', [[500, 0], ...path(140, 140)], true],
  ['a flick that ends a slow pull', [...path(800, 40), ...path(80, 60).map(([time, y]) => [time, 40 + y] as const)], true],
  ['a pull that stops before the release', [...path(100, 100), [200, 100]], false],
  ['a slow pull', path(800, 100), false],
  ['a slow pull over a third of the panel', path(800, 160), true],
] as const)('%s closes the panel: %s', (_, moves, isClosed) => {
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const panel = document.createElement('div');
  vi.spyOn(panel, 'offsetHeight', 'get').mockReturnValue(400);
  const close = vi.fn();
  followFinger(panel, close);
  const send = (type: string, clientY: number) =>
    panel.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientX: 0, clientY }] }));
  send('touchstart', 0);
  for (const [time, y] of moves) {
    now += time;
    send('touchmove', y);
  }
  send('touchend', 0);
  expect(close).toHaveBeenCalledTimes(isClosed ? 1 : 0);
});
