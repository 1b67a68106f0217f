import { NEVER } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { silentLog } from '../../../testing/silentLog';
import { TestMarket } from '../../../testing/testMarket';
import { CandleSeries } from './candleSeries';
import { defaultChartSettings, readChartSettings } from './chartSettings';

let market: TestMarket;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  market = new TestMarket();
});

afterEach(() => {
  vi.useRealTimers();
});

it('loads every page once, and stops at the oldest candle', async () => {
  void market.repository.prefetch('A', { id: 1, name: 'EURUSD' });
  const chart = await market.open('A', 'EURUSD');
  const asked = async () => {
    while (market.pending.length > 0) await market.end(0);
    return market.requests.splice(0);
  };
  const scrollBack = () => chart.add({ type: 'AddMoreToCandleChartEvent' });

  expect(await asked()).toEqual(['EURUSD 1 75 0', 'EURUSD 1 75 75']);
  for (const expected of [['EURUSD 1 75 150'], ['EURUSD 1 75 225'], []]) {
    void scrollBack();
    void scrollBack();
    await market.flush();
    expect(await asked()).toEqual(expected);
  }
});

it('stops when the broker repeats its oldest page', async () => {
  const candle = { open: 1, high: 1, low: 1, close: 1, volume: 1 };
  const all = Array.from({ length: 200 }, (_, minute) => ({ ...candle, timestamp: minute * 60_000 }));
  let requests = 0;
  const fetch = async (limit: number, offset: number) => {
    if (++requests > 9) throw new Error('Endless');
    const end = Math.max(limit, all.length - offset);
    return all.slice(end - limit, end);
  };
  const series = new CandleSeries({ minutes: 1, fetch, live: NEVER, returns: NEVER, log: silentLog });
  await series.refresh();
  while (!series.isComplete) await series.loadOlder();
  expect(series.candles).toEqual(all);
});

it('loads only new candles when a period is shown again', async () => {
  const chart = await market.open();
  await market.settle();
  void chart.add({ type: 'ChangeChartPeriodEvent', period: 'minute5' });
  await market.settle();
  await market.tick(100 - 6);
  market.requests.length = 0;
  void chart.add({ type: 'ChangeChartPeriodEvent', period: 'minute1' });
  await market.flush();
  expect(market.requests).toEqual(['EURUSD 1 12 0']);
});

it('saves every choice for the user, and pending pages undo none', async () => {
  const chart = await market.open();
  void chart.add({ type: 'ChangeChartTypeEvent', chartType: 'unfilledLine' });
  void chart.add({ type: 'ChangeMainState', mainState: 'BOLL' });
  void chart.add({ type: 'ChangeOpenedMenu', menu: 'indicators' });
  void chart.add({ type: 'ChangeVolumeVisibility', isVolumeHidden: false });
  await market.settle();

  const chosen = { ...defaultChartSettings, chartType: 'LINE', isFilled: false, mainState: 'BOLL', isVolumeHidden: false };
  expect(chart.state.data).toMatchObject({ settings: chosen, openedMenu: 'indicators' });
  expect(Object.keys(Object.fromEntries(market.stored))).toEqual(['chartsSettings-user-1']);
  expect(readChartSettings(market.stored.get('chartsSettings-user-1'))).toEqual(chosen);
});

it('explains an empty chart, and reports the failure of a further page', async () => {
  const chart = await market.open();
  await market.end(0, 'fail');
  expect(chart.state.data?.series.state.value.status).toBe('failed');
  expect(chart.state.error).toBeUndefined();

  void chart.add({ type: 'LoadSymbolCandleChartEvent' });
  await market.flush();
  await market.end(0);
  await market.end(0, 'fail');
  expect(chart.state.data?.series.state.value.status).toBe('ready');
  expect(chart.state.error).toBeDefined();
});

it.each([
  ['nothing', undefined, {}],
  ['no record', 'MA', {}],
  [
    'unknown names and lengths',
    { period: 4320, chartType: 'candle', mainState: 'EMA', secondaryState: 5, isFilled: 'x', maDayList: 'x' },
    {},
  ],
  ['a month, three shortest averages', { period: 43200, maDayList: [30, 5, 20, 10] }, { period: 'month1', averageLengths: [5, 10, 20] }],
  ['an empty list of averages', { maDayList: [], volHidden: false }, { isVolumeHidden: false }],
])('reads stored settings: %s', (_, stored, expected) => {
  expect(readChartSettings(stored)).toEqual({ ...defaultChartSettings, ...expected });
});
