import type { AxisCreateTicksParams, Chart } from 'klinecharts';
import { expect, it } from 'vitest';
import { priceTicks } from './priceTicks';

it('writes no price that the label of the current price would cover in part, wherever it moves', () => {
  let close = 103;
  const text = { size: 11, paddingTop: 4, paddingBottom: 4 };
  const chart = { getDataList: () => [{ close }], getStyles: () => ({ candle: { priceMark: { last: { text } } } }) };
  const axis = { range: { from: 100, to: 110, range: 10 }, bounding: { height: 200 } };
  const defaultTicks = [102, 104, 106, 109].map((value) => ({ value, text: String(value), coord: (110 - value) * 20 }));
  const ticks = priceTicks(chart as unknown as Chart, { ...axis, defaultTicks } as AxisCreateTicksParams);
  const written = () => ticks.map((tick) => tick.text);
  expect(written()).toEqual(['102', '104', '106', '109']);
  close = 105.5;
  expect(written()).toEqual(['102', '104', '', '109']);
  // Off the chart, the label stays at its edge.
  close = 120;
  expect(written()).toEqual(['102', '104', '106', '']);
});
