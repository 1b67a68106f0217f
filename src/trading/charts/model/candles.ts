import { required, requiredTime } from '../../../core/wire/json';
import { optionalDecimal, requiredDecimal } from '../../../core/wire/readDecimal';
import type { LiveCandle } from '../../model/tradingHub';

/** A candle in the format of the chart package. These prices are only drawn, never used for calculations. */
export interface ChartCandle {
  /** Start, in milliseconds since 1970. */
  readonly timestamp: number;
  readonly open: number;
  readonly high: number;
  readonly low: number;
  readonly close: number;
  readonly volume: number;
}

export function parseHistoryCandle(value: unknown): ChartCandle {
  const json = required(value, 'map', 'candle');
  const number = (key: string): number => requiredDecimal(json[key], key).toNumber();
  return {
    timestamp: requiredTime(json.timeStamp, 'timeStamp').getTime(),
    open: number('open'),
    high: number('high'),
    low: number('low'),
    close: number('close'),
    volume: optionalDecimal(json.volume, 'volume')?.toNumber() ?? 0,
  };
}

/** The trading server calls live candles rates. */
export const rateToCandle = ({ time, ...prices }: LiveCandle): ChartCandle => ({ timestamp: time.getTime(), ...prices });

/** Merges candles, oldest first. For duplicates the newer value wins. */
export function mergeCandles(known: readonly ChartCandle[], newer: readonly ChartCandle[]): ChartCandle[] {
  const byTime = new Map<number, ChartCandle>();
  for (const candle of known) byTime.set(candle.timestamp, candle);
  for (const candle of newer) byTime.set(candle.timestamp, candle);
  return [...byTime.values()].sort((a, b) => a.timestamp - b.timestamp);
}
