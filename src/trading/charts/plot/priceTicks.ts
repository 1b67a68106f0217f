import type { AxisCreateTicksParams, AxisTick, Chart } from 'klinecharts';

/** Prices of the axis. None is written where the label of the current price would cover a part of it. */
export function priceTicks(chart: Chart, { defaultTicks, range, bounding: { height } }: AxisCreateTicksParams): AxisTick[] {
  const isCovered = (coord: number): boolean => {
    const price = chart.getDataList().at(-1)?.close ?? Number.NaN;
    // The package keeps the label between these heights.
    const label = Math.max(height * 0.05, Math.min(height * 0.98, ((range.to - price) / range.range) * height));
    const { size, paddingTop, paddingBottom } = chart.getStyles().candle.priceMark.last.text;
    return Math.abs(label - coord) < size + (paddingTop + paddingBottom) / 2;
  };
  // Looks when the text is drawn: a price that moves within the range creates no new ticks.
  return defaultTicks.map(({ coord, value, text }) => ({
    ...{ coord, value },
    get text() {
      return isCovered(coord) ? '' : text;
    },
  }));
}
