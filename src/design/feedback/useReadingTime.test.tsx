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

it('counts neither the time in which the page is hidden nor that in which the message has the focus', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
  const look = (isHidden: boolean): void => {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  act(() => createRoot(document.body).render(<Message />));
  vi.advanceTimersByTime(500);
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
