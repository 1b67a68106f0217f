// @vitest-environment happy-dom
import type { Chart } from 'klinecharts';
import { expect, it } from 'vitest';
import { addGestures } from './addGestures';

const touches = (type: string, ...places: readonly (readonly [number, number])[]): Event =>
  Object.assign(new Event(type, { bubbles: true, cancelable: true }), {
    touches: places.map(([clientX, clientY]) => ({ clientX, clientY })),
  });

function setUp() {
  let bar = 8;
  const chart = {
    getBarSpace: () => ({ bar }),
    zoomAtCoordinate: (scale: number) => {
      bar *= scale;
    },
    scrollByDistance: () => undefined,
    getSize: () => ({ width: 300 }),
    getDom: () => null,
  };
  const element = document.createElement('div');
  const canvas = element.appendChild(document.createElement('canvas'));
  addGestures(element, chart as unknown as Chart, { min: 2, max: 40 });
  const seen: string[] = [];
  canvas.addEventListener('touchmove', ({ cancelable }) => seen.push(cancelable ? 'chart' : 'page'));
  return { canvas, seen, bar: () => bar };
}

it.each([
  [60, 240, 32],
  [240, 60, 2],
  [260, 130, 4],
  [100, 900, 40],
])('fingers moving from %i to %i pixels apart make candles %i wide', (from, to, width) => {
  const { canvas, bar } = setUp();
  const pinch = (type: string, distance: number) => canvas.dispatchEvent(touches(type, [150 - distance / 2, 90], [150 + distance / 2, 90]));
  pinch('touchstart', from);
  for (let step = 1; step <= 10; step++) pinch('touchmove', from + ((to - from) * step) / 10);
  expect(bar()).toBeCloseTo(width);
});

it('leaves vertical drags to the page, but not those on the price axis', () => {
  const { canvas, seen } = setUp();
  const drag = (x: number, right: number, down: number): void => {
    canvas.dispatchEvent(touches('touchstart', [x, 100]));
    for (const part of [1, 2]) canvas.dispatchEvent(touches('touchmove', [x + right * part, 100 + down * part]));
  };
  drag(100, 2, 30);
  expect(seen.splice(0)).toEqual(['page']);
  drag(100, 30, 2);
  expect(seen.splice(0)).toEqual(['chart', 'chart']);
  drag(320, 2, 30);
  expect(seen).toEqual(['chart', 'chart']);
});
