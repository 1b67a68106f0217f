import { describe, expect, it } from 'vitest';
import { isoTime } from '../isoTime';
import { MarketHours } from './hours';
import { instruments } from './instruments';
import { marketAt } from './marketFixture';
import { historyJson } from './marketJson';

const saturday = '2026-03-07T12:00:00Z';

const announced = (market: ReturnType<typeof marketAt>['market'], name: string) =>
  market.instruments
    .filter((each) => each.name === name)
    .map((each) => {
      const { opening, closing } = market.sessions.next(each);
      return `${market.sessions.status(each)}, opens ${isoTime(opening * 1000)}, closes ${isoTime(closing * 1000)}`;
    })[0];

it.each([
  ['EURUSD', saturday, false, 'closed, opens 2026-03-08T22:00:00Z, closes 2026-03-13T22:00:00Z'],
  ['US500', saturday, false, 'closed, opens 2026-03-08T23:00:00Z, closes 2026-03-09T22:00:00Z'],
  ['US500', '2026-03-06T21:59:59Z', false, 'open, opens 2026-03-08T23:00:00Z, closes 2026-03-06T22:00:00Z'],
  ['AAPL', saturday, true, 'closed, opens 2026-03-09T14:00:00Z, closes 2026-03-09T21:00:00Z'],
  ['BTCUSD', saturday, false, 'open, opens 2026-03-21T01:00:00Z, closes 2026-03-21T00:00:00Z'],
  ['EURUSD', saturday, true, 'open, opens 2026-03-21T01:00:00Z, closes 2026-03-21T00:00:00Z'],
])('%s at %s, always open %s', (name, time, alwaysOpen, expected) => {
  expect(announced(marketAt(time, { alwaysOpen }).market, name)).toBe(expected);
});

it('the next opening and closing are always in the future, and the nearer one is exact', () => {
  const hours = new MarketHours({ seed: 1, alwaysOpen: false, speed: 1 });
  const start = Date.parse(saturday) / 1000;
  for (const instrument of instruments.filter(({ name }) => ['EURUSD', 'XAUUSD', 'AAPL'].includes(name)))
    for (let now = start; now < start + 7 * 86_400; now += 1777) {
      const { opening, closing } = hours.next(instrument, now);
      const first = Math.min(opening, closing);
      expect(first).toBeGreaterThan(now);
      expect(hours.isOpen(instrument, now)).toBe(closing < opening);
      expect([hours.isOpen(instrument, first - 1), hours.isOpen(instrument, first)]).toEqual([closing < opening, opening < closing]);
    }
});

describe('a manually closed market', () => {
  it('keeps its price, creates no candles and reopens at its regular hours', () => {
    const { market, clock } = marketAt('2026-03-02T09:30:30Z');
    clock.time += 1000;
    market.sessions.force(market.instrument('EURUSD'), { open: false, minutes: 5 });
    const [price, candles] = [market.quote('EURUSD').bid, historyJson(market, 'EURUSD', 1, 2, 0)];
    expect(announced(market, 'EURUSD')).toBe('closed, opens 2026-03-02T09:35:31Z, closes 2026-03-06T22:00:00Z');
    clock.time += 299_000;
    expect([market.quote('EURUSD').bid, historyJson(market, 'EURUSD', 1, 2, 0)]).toEqual([price, candles]);
    clock.time += 1000;
    expect(announced(market, 'EURUSD')).toBe('open, opens 2026-03-08T22:00:00Z, closes 2026-03-06T22:00:00Z');
    expect(historyJson(market, 'EURUSD', 1, 2, 0)).toMatchObject([
      { timeStamp: '2026-03-02T09:35:00' },
      { timeStamp: '2026-03-02T09:30:00' },
    ]);
  });

  it('stays on holiday until reverted', () => {
    const { market, clock } = marketAt('2026-03-02T09:30:30Z');
    market.sessions.force(market.instrument('EURUSD'), { holiday: true });
    clock.time += 2 * 86_400_000;
    expect(announced(market, 'EURUSD')).toMatch(/^holiday, opens 2026-03-05T00:00:00Z/);
    market.sessions.force(market.instrument('EURUSD'), { holiday: false });
    expect(announced(market, 'EURUSD')).toMatch(/^open/);
  });
});

it('emits openings and closings within a second, and nothing else', () => {
  const { market, clock } = marketAt('2026-03-06T21:59:58Z');
  const told: string[][] = [];
  market.events.on('hours', (changed) => told.push([...new Set(changed.map(({ category }) => category.name))]));
  for (let i = 0; i < 4; i++, clock.time += 1000) market.tick();
  expect(told).toEqual([['forex', 'indices', 'commodities', 'soft_commodities']]);
});
