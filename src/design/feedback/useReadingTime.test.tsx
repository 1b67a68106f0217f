// @vitest-environment happy-dom
import { act, useRef } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { useReadingTime } from './useReadingTime';

const onOver = vi.fn();
const message = {};

function Message() {
  const view = useRef<HTMLParagraphElement>(null);
  useReadingTime(message, 1000, view, onOver);
  return (
    <p ref={view}>
      <button type="button">Details</button>
    </p>
  );
}

it('counts the time in which the message can be read, wherever it is shown, and stops while it has the focus', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
  const look = (isHidden: boolean): void => {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const root = createRoot(document.body);
  act(() => root.render(<Message key="sheet" />));
  vi.advanceTimersByTime(300);
  // It moves on when the sheet closes.
  act(() => root.render(<Message key="page" />));
  vi.advanceTimersByTime(200);
  look(true);
  vi.advanceTimersByTime(60_000);
  look(false);
  vi.advanceTimersByTime(400);
  document.querySelector('button')?.focus();
  vi.advanceTimersByTime(60_000);
  document.querySelector('button')?.blur();
  vi.advanceTimersByTime(99);
  expect(onOver).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onOver).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
