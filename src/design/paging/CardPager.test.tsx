// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { CardPager } from './CardPager';

it('selects the card in view as soon as the finger lifts, not during the drag', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const onSelect = vi.fn();
  const pages = ['1001', '2001'].map((key) => ({ key, content: key }));
  act(() => createRoot(document.body).render(<CardPager pages={pages} selected={1} onSelect={onSelect} />));
  const strip = document.querySelector('ul');
  // Without a layout the first card counts as the nearest.
  for (const type of ['pointerdown', 'touchstart', 'scroll']) strip?.dispatchEvent(new Event(type, { bubbles: true }));
  vi.advanceTimersByTime(1000);
  expect(onSelect).not.toHaveBeenCalled();
  strip?.dispatchEvent(new Event('touchend', { bubbles: true }));
  expect(onSelect).toHaveBeenCalledExactlyOnceWith(0);
  vi.advanceTimersByTime(1000);
  document.querySelector('button')?.click();
  expect(onSelect).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});
