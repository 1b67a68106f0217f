import type { IndicatorCalcCallback } from 'klinecharts';

/** Number of candles after which an old price no longer affects any digit of an indicator. */
const memory = 600;
/** Values taken from the partial calculation. */
const fresh = 50;

/**
 * The package recalculates an indicator over all candles on every price. If only the end has changed, this recalculates the
 * last candles: the cost stays constant, however far the user has scrolled back.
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
