import { afterEach, expect, it } from 'vitest';
import { decimal } from '../core/decimal';
import { setFormatLocale } from './formatLocale';
import { decimalSeparator, formatMoney, formatNumber, formatPercent, formatPrice, type MoneyOptions } from './money';

afterEach(() => setFormatLocale({ language: 'en' }));

it.each<[string, MoneyOptions, string]>([
  ['0', {}, '0'],
  ['-0.001', { showPlus: true }, '0'],
  ['1234.5', {}, '1,234.50'],
  ['1234', {}, '1,234'],
  ['12.004', {}, '12'],
  ['12.999', {}, '13.00'],
  ['12.999', { rounding: 'down' }, '12.99'],
  ['12.001', { rounding: 'up' }, '12.01'],
  // Binary floating point would be off by a cent here.
  ['1.10', { rounding: 'up' }, '1.10'],
  ['8.20', { rounding: 'down' }, '8.20'],
  ['1.005', {}, '1.01'],
  ['90071992547409931.25', {}, '90,071,992,547,409,931.25'],
  ['-5.25', { absolute: true, showPlus: true }, '5.25'],
  ['5.25', { showPlus: true, symbol: '$' }, '+$5.25'],
  ['-3', { symbol: '$' }, '−$3'],
  ['-3.5', { symbol: 'EUR' }, '−€3.50'],
  ['14249', { symbol: 'JPY', hasCents: true }, '¥14,249'],
  ['1500.125', { symbol: 'KWD' }, 'KWD\u202f1,500.125'],
  ['0.00153846', { symbol: 'BTC' }, 'BTC\u202f0.00153846'],
  ['1500.125', { digits: 3 }, '1,500.125'],
  ['3', { symbol: 'CHF' }, 'CHF\u202f3'],
])('writes %s with %j as %s', (amount, options, text) => {
  expect(formatMoney(decimal(amount), options)).toBe(text);
});

it('uses the language’s separators, and keeps the sign before the amount in Arabic', () => {
  setFormatLocale({ language: 'pt', country: 'BR' });
  expect([formatMoney(decimal('-1234.5')), formatPrice(decimal('1234.5'), 5)]).toEqual(['−1.234,50', '1.234,50000']);
  expect([formatNumber(decimal('0.05'), { showPlus: true }), formatNumber(decimal('-1200')), decimalSeparator()]).toEqual([
    '+0,05',
    '−1.200',
    ',',
  ]);
  setFormatLocale({ language: 'ar', country: 'AE' });
  expect([formatMoney(decimal('-1234.5'), { symbol: '$' }), formatPrice(decimal('1.1'), 3)]).toEqual(['\u200e−$1,234.50', '1.100']);
});

it('writes the percent sign where the language has it', () => {
  expect(formatPercent(decimal('9'))).toBe('9%');
  setFormatLocale({ language: 'tr' });
  expect([formatPercent(decimal('9')), formatPercent(decimal('-0.5'), 2)]).toEqual(['%9', '−%0,50']);
});
