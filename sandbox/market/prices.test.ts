import { expect, it } from 'vitest';
import type { Period } from './candles';
import { marketAt, monday } from './marketFixture';
import { historyJson } from './marketJson';

it.each([
  ['EURUSD', '1.08044', '1.08057'],
  ['GBPUSD', '1.22082', '1.22097'],
  ['USDJPY', '142.462', '142.475'],
  ['XAUUSD', '2119.31', '2119.60'],
  ['US500', '5618.33', '5618.75'],
  ['BTCUSD', '75917.4', '75950.1'],
])('quotes %s as documented for seed 1', (name, bid, ask) => {
  const { market } = marketAt(monday);
  const digits = market.find(name)?.digits;
  expect([market.quote(name).bid.toFixed(digits), market.quote(name).ask.toFixed(digits)]).toEqual([bid, ask]);
});

it.each<[Period, string, string]>([
  [1, '2026-03-02T09:30:00', '1.08044 1.08046 1.08042 1.08042'],
  [5, '2026-03-02T09:30:00', '1.08044 1.08061 1.08042 1.08056'],
  [15, '2026-03-02T09:30:00', '1.08044 1.08084 1.08042 1.08070'],
  [60, '2026-03-02T09:00:00', '1.08192 1.08192 1.08031 1.08031'],
  [240, '2026-03-02T08:00:00', '1.08090 1.08193 1.08031 1.08193'],
  [1440, '2026-03-02T00:00:00', '1.07973 1.08193 1.07702 1.07888'],
  [10080, '2026-03-02T00:00:00', '1.07973 1.10365 1.07487 1.08937'],
])('builds the candle of %i minutes at %s', (period, timeStamp, prices) => {
  const { market } = marketAt('2026-03-09T00:00:00Z');
  const [open, high, low, close] = prices.split(' ');
  expect(historyJson(market, 'EURUSD', period, 12_000, 0)).toContainEqual(expect.objectContaining({ timeStamp, open, high, low, close }));
});

it('5-minute candles add up to their hour', () => {
  const { market } = marketAt('2026-03-02T10:59:59Z');
  for (const instrument of market.instruments.slice(0, 3)) {
    const parts = market.candles(instrument, 5, 12);
    expect(market.candles(instrument, 60, 1)).toMatchObject([
      { o: parts.at(-1)?.o, h: Math.max(...parts.map(({ h }) => h)), l: Math.min(...parts.map(({ l }) => l)), c: parts[0]?.c },
    ]);
  }
});

it.each<Period>([1, 15, 60, 10080, 43200])('the running candle of %i minutes closes at the current bid', (period) => {
  const { market } = marketAt('2026-03-02T09:47:23Z');
  expect(historyJson(market, 'EURUSD', period, 1, 0)).toMatchObject([{ close: market.quote('EURUSD').bid.toFixed(5) }]);
});

it('history starts on 2 January 2015', () => {
  const { market } = marketAt('2015-06-01T12:00:00Z');
  const all = historyJson(market, 'EURUSD', 1440, 1000, 0);
  expect(all.slice(-2)).toMatchObject([{ timeStamp: '2015-01-04T00:00:00' }, { timeStamp: '2015-01-02T00:00:00' }]);
  expect(historyJson(market, 'EURUSD', 1440, 75, all.length - 2)).toEqual(all.slice(-2));
  expect(historyJson(market, 'EURUSD', 1440, 75, all.length)).toEqual([]);
});

it('a manual price move spans both prices in its candle and stays in effect', () => {
  const { market, clock } = marketAt(monday);
  const before = market.quote('EURUSD').bid;
  clock.time += 10_000;
  market.movePrice('EURUSD', { bid: '0.97000' });
  expect(market.quote('EURUSD').bid.toFixed(5)).toBe('0.97000');
  expect(historyJson(market, 'EURUSD', 1, 1, 0)).toMatchObject([{ open: before.toFixed(5), low: '0.97000', close: '0.97000' }]);
  clock.time += 3_600_000;
  expect(market.quote('EURUSD').bid.toNumber()).toBeCloseTo(0.97, 1);
  expect(historyJson(market, 'EURUSD', 60, 2, 0)).toMatchObject([{}, { open: '1.08192' }]);
});
