import type { Indicator, IndicatorCalcCallback, KLineData } from 'klinecharts';
import { expect, it } from 'vitest';
import { incrementalIndicator } from './incrementalIndicator';

/** The chart package's average with the longest memory. */
const average: IndicatorCalcCallback<number, unknown, unknown> = (candles) => {
  let value = candles[0]?.close ?? 0;
  return candles.map(({ close }) => {
    value = (value * 23 + close) / 24;
    return value;
  });
};

const candle = (minute: number, close = 1.1 + Math.sin(minute) / 100): KLineData => ({
  timestamp: minute * 60_000,
  open: 1,
  high: 1,
  low: 1,
  close,
});
const candles = (from: number, to: number): KLineData[] => Array.from({ length: to - from }, (_, i) => candle(from + i));

it.each([
  ['the running candle moves', (list: KLineData[]) => [...list.slice(0, -1), candle(1999, 1.2)], 600],
  ['a candle begins', (list: KLineData[]) => [...list, candle(2000)], 600],
  ['a last older candle comes', (list: KLineData[]) => [candle(-1, 2), ...list], 2001],
  ['many candles were missing', (list: KLineData[]) => [...list, ...candles(2000, 2030)], 2030],
])('equals a full calculation when %s', async (_, change, reckoned) => {
  const lengths: number[] = [];
  const calc = incrementalIndicator<number, unknown, unknown>((list, indicator) => {
    lengths.push(list.length);
    return average(list, indicator);
  });
  const indicator = { result: [] as number[] } as Indicator<number>;
  const list = candles(0, 2000);
  indicator.result = await calc(list, indicator);

  const changed = change(list);
  const result = await calc(changed, indicator);

  const expected = await average(changed, indicator);
  expect(result.length).toBe(expected.length);
  expect(Math.max(...result.map((value, i) => Math.abs(value - (expected[i] ?? 0))))).toBeLessThan(1e-9);
  expect(lengths).toEqual([2000, reckoned]);
});
