import fc from 'fast-check';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TestMarket } from '../../../testing/testMarket';
import type { ChartHolder } from './chartHolder';
import { type ChartPeriod, minutesOf } from './chartSettings';

let market: TestMarket;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  market = new TestMarket();
});

afterEach(() => {
  vi.useRealTimers();
});

const change = (holder: ChartHolder, period: ChartPeriod) => holder.add({ type: 'ChangeChartPeriodEvent', period });
const scrollBack = (holder: ChartHolder) => holder.add({ type: 'AddMoreToCandleChartEvent' });

/** Expects exactly the broker's newest candles of this chart: no gaps, duplicates, candles of another chart or unfinished ones. */
function expectWhole(holder: ChartHolder, accountId = 'A', symbol = 'EURUSD'): number {
  const model = holder.state.data;
  const candles = model?.series.candles ?? [];
  expect(candles.length).toBeGreaterThan(0);
  expect(candles).toEqual(market.candles(accountId, symbol, minutesOf(model?.settings.period ?? 'minute1'), candles.length));
  return candles.length;
}

type Crossing = [name: string, cross: (holder: ChartHolder) => Promise<unknown>, shown?: Partial<Record<'period' | 'length', unknown>>];

it.each<Crossing>([
  ['nothing crosses', async () => undefined, { length: 150 }],
  ['a candle ends while the first page is under way', () => market.tick(25)],
  [
    'the page of the old period comes after the change',
    async (chart) => {
      void change(chart, 'minute5');
      await market.flush();
      await market.end(1);
      await market.end(0);
    },
    { period: 'minute5' },
  ],
  [
    'two changes, the answers in reverse order',
    async (chart) => {
      void change(chart, 'hour1');
      void change(chart, 'minute1');
      void change(chart, 'minute15');
      await market.flush();
      while (market.pending.length > 0) await market.end(market.pending.length - 1);
    },
    { period: 'minute15' },
  ],
  [
    'away and back while an older page is under way',
    async (chart) => {
      await market.settle();
      void scrollBack(chart);
      void change(chart, 'minute5');
      await market.tick(70);
      void change(chart, 'minute1');
    },
    { period: 'minute1', length: 208 },
  ],
  [
    'the oldest candle is reached three times at once',
    async (chart) => {
      await market.settle();
      for (let i = 0; i < 3; i++) void scrollBack(chart);
    },
    { length: 201 },
  ],
  [
    'the connection is lost for 30 candles while an older page is under way',
    async (chart) => {
      await market.settle();
      void scrollBack(chart);
      await market.flush();
      await market.disconnect(300);
    },
  ],
  [
    'the connection is lost for longer than can be filled',
    async () => {
      await market.settle();
      await market.disconnect(20_000);
    },
    { length: 75 },
  ],
  [
    'the first page fails, the market goes on',
    async () => {
      await market.end(0, 'fail');
      await market.tick(3);
    },
  ],
])('%s', async (_, cross, shown) => {
  const chart = await market.open();
  await cross(chart);
  await market.settle();
  const length = expectWhole(chart);
  if (shown?.length) expect(length).toBe(shown.length);
  if (shown?.period) expect(chart.state.data?.settings.period).toBe(shown.period);
});

it('never mixes charts of different instruments and accounts, despite late responses', async () => {
  const first = await market.open('A', 'EURUSD', 1);
  const second = await market.open('A', 'GBPUSD', 2);
  first.dispose();
  market.connection.next({ accountId: 'B', state: 'connected' });
  const third = await market.open('B', 'EURUSD', 1);
  while (market.pending.length > 0) await market.end(market.pending.length - 1);
  await market.settle();
  expectWhole(third, 'B');
  market.connection.next({ accountId: 'A', state: 'connected' });
  await market.settle();
  expectWhole(second, 'A', 'GBPUSD');
});

it('is complete after any order of events', async () => {
  const step = fc.oneof(
    fc.record({ do: fc.constant('tick' as const), count: fc.integer({ min: 1, max: 30 }) }),
    fc.record({ do: fc.constantFrom('answer' as const, 'fail' as const), count: fc.integer({ min: 0, max: 2 }) }),
    fc.record({ do: fc.constant('disconnect' as const), count: fc.integer({ min: 1, max: 2000 }) }),
    fc.record({ do: fc.constantFrom('scroll' as const, 'reload' as const), count: fc.constant(0) }),
    fc.record({ do: fc.constant('period' as const), count: fc.integer({ min: 0, max: 2 }) }),
  );
  await fc.assert(
    fc.asyncProperty(fc.array(step, { maxLength: 25 }), async (steps) => {
      market = new TestMarket();
      const chart = await market.open();
      for (const { do: what, count } of steps) {
        if (what === 'tick') await market.tick(count);
        else if (what === 'answer' || what === 'fail') await market.end(count, what);
        else if (what === 'disconnect') await market.disconnect(count);
        else if (what === 'scroll') void scrollBack(chart);
        else if (what === 'reload') void chart.add({ type: 'LoadSymbolCandleChartEvent' });
        else void change(chart, (['minute1', 'minute5', 'hour1'] as const)[count] ?? 'minute1');
        await market.flush();
      }
      await market.settle();
      expectWhole(chart);
      chart.dispose();
    }),
    { numRuns: 100 },
  );
});
