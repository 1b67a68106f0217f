import { expect, it, vi } from 'vitest';
import { refreshes } from './refreshes';

it('refreshes after a long pause, and once when a day begins in UTC', () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-02T23:50:00Z') });
  const page = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', page);
  const heard = vi.fn();
  const listening = refreshes.subscribe(heard);
  const leaveFor = (milliseconds: number): void => {
    for (const hidden of [true, false]) {
      page.hidden = hidden;
      page.dispatchEvent(new Event('visibilitychange'));
      if (hidden) vi.advanceTimersByTime(milliseconds);
    }
  };
  leaveFor(60_000);
  expect(heard).not.toHaveBeenCalled();
  leaveFor(300_000);
  expect(heard).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(239_000);
  expect(heard).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(120_000);
  expect(heard).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(23 * 3_600_000);
  expect(heard).toHaveBeenCalledTimes(2);
  listening.unsubscribe();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
