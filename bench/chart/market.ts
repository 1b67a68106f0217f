import type { ChartCandle } from '../../src/trading/charts/candles';
import { repeatable } from '../common/repeatable';

export type TakeCandle = (candle: ChartCandle) => void;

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

/** Oldest first; the last one is running. */
export function makeCandles(count: number): readonly ChartCandle[] {
  const first = (Math.floor(Date.now() / minute) - count + 1) * minute;
  const candles: ChartCandle[] = [];
  for (let i = 0; i < count; i++) candles.push(next(first + i * minute, candles.at(-1)?.close ?? 1.084));
  return candles;
}

/** The running candle on its way, so many times a second. */
export function stream(rate: number, running: ChartCandle, take: TakeCandle): void {
  let candle = running;
  setInterval(() => {
    const close = price(candle.close + random() * 0.0001);
    candle = { ...candle, close, high: Math.max(candle.high, close), low: Math.min(candle.low, close), volume: candle.volume + 1 };
    take(candle);
  }, 1000 / rate);
}
