import type { ChartCandle } from '../../src/trading/charts/model/candles';
import { repeatable } from '../common/repeatable';

const minute = 60_000;
const number = repeatable();
const random = (): number => number() - 0.5;

const price = (value: number): number => Number(value.toFixed(5));

function next(timestamp: number, open: number): ChartCandle {
  const close = price(open + random() * 0.0006);
  const [top, bottom] = [Math.max(open, close), Math.min(open, close)];
  const [high, low] = [price(top + Math.abs(random()) * 0.0002), price(bottom - Math.abs(random()) * 0.0002)];
  return { timestamp, open, high, low, close, volume: Math.round((random() + 0.6) * 200) };
}

/**
 * Oldest first; the last one is running. They end at the start of the day, so that all pages of a measurement get the same
 * candles.
 */
export const candles: readonly ChartCandle[] = (() => {
  const count = 10_000;
  const first = (Math.floor(Date.now() / minute / 1440) * 1440 - count + 1) * minute;
  const made: ChartCandle[] = [];
  for (let i = 0; i < count; i++) made.push(next(first + i * minute, made.at(-1)?.close ?? 1.084));
  return made;
})();

/** Updates of the running candle. */
export function ticks(count: number): readonly ChartCandle[] {
  let candle = candles.at(-1);
  return Array.from({ length: count }, () => {
    if (!candle) throw new Error('There are no candles');
    const close = price(candle.close + random() * 0.0001);
    candle = { ...candle, close, high: Math.max(candle.high, close), low: Math.min(candle.low, close), volume: candle.volume + 1 };
    return candle;
  });
}
