import { expect, it } from 'vitest';
import { readCategory, readSymbol } from './symbol';

const eurusd = {
  id: 1,
  symbolName: 'EURUSD',
  localization: { key: 'symbols_short_description_eurusd', translations: { en: 'Euro vs US Dollar' } },
  digits: 5,
  lastBid: '1.08410',
  swapLong: '-6.1',
  swapShort: 'null',
  tradeMode: 2,
  marketOpenFrom: '2026-03-08T22:00:00',
  marketOpenTo: '2026-03-06T22:00:00Z',
};

it('reads times without a zone as UTC, and placeholder texts as missing', () => {
  const symbol = readSymbol({ ...eurusd, lastBid: '1.25,', lastAsk: '.', lotMin: ',' });
  expect(symbol.marketOpenFrom).toEqual(new Date('2026-03-08T22:00:00Z'));
  expect(symbol.lastBid?.toString()).toBe('1.25');
  expect([symbol.lastAsk, symbol.lotMin, symbol.swapShort]).toEqual([undefined, undefined, undefined]);
  expect(symbol.description.defaultValue).toBe('Euro vs US Dollar');
});

it.each([
  ['2', 'full'],
  [5, 'no'],
  ['FULL', 'no'],
  [undefined, 'no'],
])('reads the trade mode %j as %s', (tradeMode, wanted) => expect(readSymbol({ ...eurusd, tradeMode }).tradeMode).toBe(wanted));

it.each([
  [{ symbolName: 'GER40', currency: 'EUR' }, 'EUR'],
  [{ symbolName: 'USDJPY.r' }, 'JPY'],
  [{ symbolName: 'Yen', baseSymbolName: 'USDJPY' }, 'JPY'],
  [{ symbolName: 'GER40' }, undefined],
  [{ symbolName: 'EURUSDm' }, undefined],
])('takes %j as priced in %s', (names, currency) => expect(readSymbol({ ...eurusd, ...names }).currency).toBe(currency));

it.each(['id', 'symbolName', 'localization', 'swapLong'])('skips an instrument without %s, which leaves its category empty', (key) => {
  const broken = { ...eurusd, [key]: undefined };
  expect(() => readSymbol(broken)).toThrow();
  const category = readCategory({ id: 1, localization: { key: 'k', defaultValue: 'FOREX' }, symbols: [eurusd, broken] });
  expect(category).toEqual({ id: 1, title: { l10NKey: 'k', defaultValue: 'FOREX' }, symbols: [] });
});
