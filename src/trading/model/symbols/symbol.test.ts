import { expect, it } from 'vitest';
import { termsOf } from '../orderRules';
import { readCategory, readSymbol } from './symbol';

const eurusd = {
  id: 1,
  symbolName: 'EURUSD',
  localization: { key: 'symbols_short_description_eurusd', translations: { en: 'Euro vs US Dollar' } },
  digits: 5,
  lastBid: '1.08410',
  tradeMode: 2,
  marketOpenFrom: '2026-03-08T22:00:00',
  marketOpenTo: '2026-03-06T22:00:00Z',
};

it('reads times without a zone as UTC, and placeholder texts as missing', () => {
  const symbol = readSymbol({ ...eurusd, lastBid: '1.25,', lastAsk: '.', lotMin: ',' });
  expect(symbol.marketOpenFrom).toEqual(new Date('2026-03-08T22:00:00Z'));
  expect(symbol.lastBid?.toString()).toBe('1.25');
  expect([symbol.lastAsk, symbol.lotMin]).toEqual([undefined, undefined]);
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

it('leaves out only the instrument that cannot be read, and counts equal names once', () => {
  const symbols = [eurusd, { ...eurusd, id: 2, symbolName: undefined }, { ...eurusd, id: 3, symbolName: 'GBPUSD' }, { ...eurusd, id: 4 }];
  const { symbols: read } = readCategory({ id: 1, localization: { key: 'k', defaultValue: 'FOREX' }, symbols });
  expect(read.map(({ name }) => name)).toEqual(['EURUSD', 'GBPUSD']);
  expect(read.failures?.length).toBe(1);
});

it.each([
  [{ digits: '3' }, 3, true],
  [{ digits: null, tickSize: '0.0001' }, 4, false],
  [{ digits: -1 }, 5, false],
  [{ contractSize: undefined }, 5, false],
  [{ lotMax: undefined }, 5, false],
])('with %j, prices have %i decimals, and orders are possible: %s', (fields, digits, isOrderable) => {
  const symbol = readSymbol({ ...eurusd, contractSize: '100000', lotMin: '0.01', lotMax: '50', ...fields });
  expect([symbol.digits, termsOf(symbol) !== undefined]).toEqual([digits, isOrderable]);
});
