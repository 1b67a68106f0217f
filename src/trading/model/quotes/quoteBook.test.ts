import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { QuoteBook } from './quoteBook';

const frame = 17;
beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => setTimeout(run, frame));
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it('shows the first price after a pause at once, then at most ten a second, always the last one, and none for a price of 0', () => {
  const book = new QuoteBook();
  const shown: (string | undefined)[] = [];
  book.subscribe('EURUSD', () => shown.push(book.read('EURUSD')?.bid));
  const write = (bid: string) => book.write({ symbol: 'EURUSD', bid, ask: bid, time: 1, bidMove: 1, askMove: 1 });

  write('1.1');
  vi.advanceTimersByTime(frame);
  expect(shown).toEqual(['1.1']);

  for (let i = 0; i < 1000; i++) {
    write(`1.${i + 1000}`);
    vi.advanceTimersByTime(1);
  }
  vi.advanceTimersByTime(200);
  expect(shown.length).toBeGreaterThan(8);
  expect(shown.length).toBeLessThan(12);
  expect(shown.at(-1)).toBe('1.1999');

  vi.advanceTimersByTime(5000);
  write('1.2');
  vi.advanceTimersByTime(frame);
  expect(shown.at(-1)).toBe('1.2');

  write('0.00000');
  vi.advanceTimersByTime(200);
  expect(shown.at(-1)).toBeUndefined();
});
