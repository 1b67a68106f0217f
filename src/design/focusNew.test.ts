// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { focusNew } from './focusNew';

it('gives a field that has just appeared the first typed character on computers, and the focus only once', () => {
  vi.useFakeTimers();
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const focus = vi.fn();
  focusNew(focus, 250);
  const counts = ['Shift', '1', '2'].map((key) => {
    document.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    return focus.mock.calls.length;
  });
  vi.advanceTimersByTime(300);
  expect([...counts, focus.mock.calls.length]).toEqual([0, 1, 1, 1]);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
