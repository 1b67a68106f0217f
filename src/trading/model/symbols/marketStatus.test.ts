import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { brokerClock } from '../../../core/brokerClock';
import { setFormatLocale } from '../../../l10n/formatLocale';
import type { Translate } from '../../../l10n/texts';
import { silentLog } from '../../../testing/silentLog';
import { marketStateText } from '../../pieces/marketStateText';
import { MarketStatus, marketStateAt } from './marketStatus';
import type { TradeMode } from './symbol';

const hour = 3_600_000;
const now = Date.parse('2026-03-02T09:30:00Z');
const hours = (from: number, to: number, tradeMode: TradeMode = 'full') => ({
  name: 'EURUSD',
  tradeMode,
  marketOpenFrom: new Date(now + from * hour),
  marketOpenTo: new Date(now + to * hour),
});

it.each([
  ['closed until the opening', hours(1, 9), false, 1],
  ['open until the closing', hours(-1, 7), true, 7],
  ['open when the closing comes first', hours(2, 1), true, 1],
  ['closed when both are over', hours(-2, -1), false, undefined],
  ['closed when the closing is now', hours(-2, 0), false, undefined],
  ['closed without trading', hours(2, 1, 'no'), false, undefined],
])('is %s', (_, given, isOpen, next) => {
  expect(marketStateAt(now, given)).toEqual({ isOpen, nextChange: next === undefined ? undefined : new Date(now + next * hour) });
});

it.each([
  [11_107_000, '3:05:07'],
  [45_000, '0:00:45'],
  [-5, '0:00:00'],
])('%i ms read %s', (milliseconds, text) =>
  expect(marketStateText({ isOpen: true, nextChange: new Date(now + milliseconds) }, now, String as Translate)).toBe(
    `trade_market_close_in_widget ${text}`,
  ),
);

it('uses the Arabic form of two days that follows a preposition', () => {
  setFormatLocale({ language: 'ar' });
  const text = marketStateText({ isOpen: true, nextChange: new Date(now + 50 * hour) }, now, () => 'يغلق السوق بعد');
  setFormatLocale({ language: 'en' });
  expect(text).toBe('يغلق السوق بعد يومين');
});

beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

it('changes automatically at opening and closing, and follows new hours at once', () => {
  const status = new MarketStatus(silentLog);
  const seen: (boolean | undefined)[] = [];
  status.of('EURUSD').subscribe((state) => seen.push(state?.isOpen));
  status.update([hours(48, 7)]);
  status.update([hours(48, 2)]);
  vi.advanceTimersByTime(2 * hour - 1);
  expect(seen).toEqual([undefined, true, true]);
  vi.advanceTimersByTime(1);
  expect(seen.at(-1)).toBe(false);
});

it('keeps the hours of the trading server when an older list arrives, until the connection has ended', () => {
  const status = new MarketStatus(silentLog);
  status.updateLive([hours(48, 7)]);
  status.update([hours(1, 9)]);
  expect(status.of('EURUSD').value?.isOpen).toBe(true);
  status.endLive();
  status.update([hours(1, 9)]);
  expect(status.of('EURUSD').value?.isOpen).toBe(false);
});

it('uses the time of the broker when the phone’s clock is wrong', () => {
  const status = new MarketStatus(silentLog);
  const adjust = (time: number, askedAt = now) => brokerClock.adjust(new Headers({ Date: new Date(time).toUTCString() }), askedAt);
  adjust(now + 3 * hour);
  status.update([hours(2, 9)]);
  expect(status.of('EURUSD').value?.isOpen).toBe(true);
  adjust(now);
  status.update([hours(2, 9)]);
  expect(status.of('EURUSD').value?.isOpen).toBe(false);
  // Saved before the phone went to sleep, and read three hours later.
  adjust(now - 3 * hour, now - 3 * hour);
  status.update([hours(-1, 9)]);
  expect(status.of('EURUSD').value?.isOpen).toBe(true);
});

it('works for changes beyond the maximum delay of a timer', () => {
  const status = new MarketStatus(silentLog);
  status.update([hours(24 * 60, 24 * 40)]);
  vi.advanceTimersByTime(24 * 39 * hour);
  expect(status.of('EURUSD').value?.isOpen).toBe(true);
  vi.advanceTimersByTime(24 * hour);
  expect(status.of('EURUSD').value?.isOpen).toBe(false);
});
