import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type Decimal, decimal, zero } from '../../core/decimal';
import type { AccountFigures } from './account';
import { LiveEquity } from './liveEquity';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

interface News {
  readonly figures?: AccountFigures;
  readonly profit?: Decimal;
  readonly volume?: Decimal;
  readonly isConnected?: boolean;
}
type Step = readonly [news: News, shown: number | undefined, wait?: number];

const server = (balance: number, equity: number, volume = 0.1): News => ({
  figures: {
    ...{ leverage: 200, margin: zero, marginFree: zero, level: zero, marginType: 'percent', levelType: 'ok' },
    ...{ balance: decimal(balance), equity: decimal(equity), volume: decimal(volume) },
  },
});
const trades = (profit: number, volume = 0.1): News => ({ profit: decimal(profit), volume: decimal(volume) });

const cases: Readonly<Record<string, readonly Step[]>> = {
  'moves with the profit since the last message': [
    [server(2500, 2505), 2505],
    [trades(7), 2507],
    [trades(-2), 2498],
  ],
  'does not count a price twice that the server knew first': [
    [server(2500, 2507), 2507],
    [trades(7), 2507],
    [trades(8), 2508],
  ],
  'nor one that the page knew first': [
    [server(2500, 2505), 2505],
    [trades(7), 2507],
    [server(2500, 2505), 2507],
  ],
  'is exact again soon after a pause in which the price has moved': [
    [server(2500, 2505), 2505],
    [server(2500, 2805), 2805],
    [trades(303), 2805],
    [server(2500, 2806), 2806],
    [trades(306), 2806],
    [server(2500, 2810), 2810],
    [trades(310), 2810],
    [trades(312), 2812],
  ],
  'does not count a price twice that the server tells twice before the page knows it': [
    [server(2500, 2505), 2505],
    [server(2500, 2205), 2205],
    [server(2500, 2205), 2205],
    [trades(-295), 2205],
  ],
  'contains credit and swaps': [
    [server(2500, 2605), 2605],
    [trades(7), 2607],
    [{}, 2607],
    [server(2500, 2606.5), 2606.5],
  ],
  'shows the figure of the server once the prices stand still': [
    [server(2500, 2505), 2505],
    [trades(7), 2507],
    [server(2500, 2506.9), 2507, 3000],
    [{}, 2506.9],
  ],
  'keeps the latest price when the connection ends before the server has told it, until it tells a newer one': [
    [server(2500, 2505), 2505],
    [trades(300), 2800],
    [{ isConnected: false }, 2800, 3000],
    [{}, 2800],
    [{ isConnected: true }, 2800],
    [server(2500, 2806), 2806],
  ],
  'waits while a closed trade is neither open nor booked': [
    [server(2500, 2505), 2505],
    [trades(0, 0), undefined],
    [server(2505, 2505, 0), 2505],
  ],
};

it.each(Object.entries(cases))('%s', (_, steps) => {
  const live = new LiveEquity();
  let known = { ...server(2500, 2500), ...trades(5) };
  for (const [news, shown, wait] of steps) {
    known = { ...known, ...news };
    const { figures, profit, volume = zero, isConnected = true } = known;
    const equity =
      figures && live.read(figures, { read: () => profit, volume: () => volume, subscribe: () => () => undefined }, isConnected);
    expect(equity?.toNumber()).toBe(shown);
    if (wait) vi.advanceTimersByTime(wait);
    else if (news.profit === undefined) vi.advanceTimersByTime(1000);
  }
});
