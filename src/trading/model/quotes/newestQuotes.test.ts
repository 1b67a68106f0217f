import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NewestQuotes } from './newestQuotes';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const quotes = (...prices: readonly (readonly [s: string, b: string])[]) =>
  `${JSON.stringify({ type: 1, target: 'SendQuotes', arguments: [prices.map(([s, b]) => ({ s, t: '2026-03-02T09:30:12Z', b, a: '9' }))] })}\u001e`;

function listen() {
  const heard: string[] = [];
  return { heard, newest: new NewestQuotes((text) => heard.push(text)) };
}

it('passes on the first quotes at once, then the latest of each instrument ten times a second', () => {
  const { heard, newest } = listen();
  newest.take(quotes(['EURUSD', '1.1']));
  vi.advanceTimersByTime(1);
  expect(heard.splice(0)).toEqual([quotes(['EURUSD', '1.1'])]);

  for (let i = 0; i < 50; i++) {
    newest.take(quotes(['EURUSD', `1.${i + 10}`], ['GBPUSD', `2.${i + 10}`]));
    vi.advanceTimersByTime(20);
  }
  vi.advanceTimersByTime(100);
  expect(heard.length).toBeGreaterThan(8);
  expect(heard.length).toBeLessThan(12);
  expect(heard.at(-1)).toBe(quotes(['EURUSD', '1.59'], ['GBPUSD', '2.59']));
});

it('keeps other messages unchanged and in order with the quotes', () => {
  const { heard, newest } = listen();
  const others = [
    '{"type":6}\u001e',
    '{"type":1,"target":"SendOrders","arguments":[[{"comment":"\\"SendQuotes\\""}]]}\u001e',
    '{"type":1,"target":"SendQuotes","arguments":[[{"b":"1.1"}]]}\u001e',
    '{"type":1,"target":"SendQuotes","arguments":[[{"s":"GBPUSD","t":"","b":null,"a":"1.2"}]]}\u001e',
    '{"type":1,"target":"SendQuotes"\u001e',
  ];
  newest.take(quotes(['EURUSD', '1.1']) + others.join(''));
  expect(heard).toEqual([quotes(['EURUSD', '1.1']), ...others]);
  vi.advanceTimersByTime(1000);
  expect(heard).toHaveLength(6);
});
