// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { preventPullToReload } from './preventPullToReload';

it.each([
  ['a page that does not scroll, down', 300, 0, 40, true],
  ['a page that does not scroll, sideways', 300, 40, 10, false],
  ['a page that does not scroll, up', 300, 0, -40, false],
  ['a list that scrolls, down', 900, 0, 40, false],
])('%s', (_, scrollHeight, x, y, isPrevented) => {
  vi.stubGlobal('CSS', { supports: () => true });
  document.body.innerHTML = '<main style="overflow-y: auto"><button></button></main>';
  const main = document.querySelector('main') as HTMLElement;
  Object.defineProperties(main, { scrollHeight: { value: scrollHeight }, clientHeight: { value: 300 } });
  preventPullToReload();
  const touch = (type: string, clientX: number, clientY: number): boolean => {
    const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches: [{ clientX, clientY }] });
    return !main.firstElementChild?.dispatchEvent(event);
  };
  touch('touchstart', 100, 100);
  expect(touch('touchmove', 100 + x, 100 + y)).toBe(isPrevented);
  vi.unstubAllGlobals();
});
