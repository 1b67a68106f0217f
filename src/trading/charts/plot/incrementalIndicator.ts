import type { IndicatorCalcCallback } from 'klinecharts';

/** So many candles back, an older price no longer shows in any digit of an indicator. */
const memory = 600;
/** Values that are taken over from what is reckoned over the last candles. */
const fresh = 50;

/**
 * The package reckons an indicator over all candles again with every tick. While only the end of the list moves,
 * the last ones are enough: a tick costs the same after an hour of scrolling back as at the start.
 */
export function incrementalIndicator<Value, Param, Extension>(
  calc: IndicatorCalcCallback<Value, Param, Extension>,
): IndicatorCalcCallback<Value, Param, Extension> {
  let first: number | undefined;
  return (candles, indicator) => {
    const { result } = indicator;
    const added = candles.length - result.length;
    const isEndOnly = (added === 0 || added === 1) && candles.length > memory && candles[0]?.timestamp === first;
    first = candles[0]?.timestamp;
    if (!isEndOnly) return calc(candles, indicator);
    const end = calc(candles.slice(-memory), indicator);
    if (!Array.isArray(end)) return calc(candles, indicator);
    result.splice(candles.length - fresh, fresh, ...end.slice(-fresh));
    return result;
  };
}
