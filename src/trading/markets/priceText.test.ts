import { afterEach, expect, it } from 'vitest';
import { setFormatLocale } from '../../l10n/formatLocale';
import { priceText } from './priceText';

afterEach(() => setFormatLocale({ language: 'en' }));

it.each([
  ['1.08422', '1.084', '22'],
  ['150.021', '150.0', '21'],
  ['2350.41', '2,350.', '41'],
  ['65012.4', '65,01', '2.4'],
  ['39500', '39,5', '00'],
  ['12345.678', '12,34', '5.7'],
  ['999999.96', '1,000,0', '00'],
  ['0.00001088', '0.000010', '88'],
  ['0.1234567', '0.123', '46'],
])('%s is shown as %s and %s', (price, start, end) => expect(priceText(price, 0)).toEqual([start, end]));

it.each([
  ['1.1', 5, '1.100', '00'],
  ['150', 3, '150.0', '00'],
  ['0.1', 8, '0.100', '00'],
])('%s with %i decimals is shown as %s and %s', (price, digits, start, end) => expect(priceText(price, digits)).toEqual([start, end]));

it('uses the format of the language', () => {
  setFormatLocale({ language: 'pt', country: 'BR' });
  expect(priceText('2350.41', 2)).toEqual(['2.350,', '41']);
});
