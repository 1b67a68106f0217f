import { expect, it } from 'vitest';
import { typedAmount } from './typedAmount';

it.each([
  ['5', '5'],
  ['007.5', '7.5'],
  ['000', '0'],
  ['05', '5'],
  ['.5', '0.5'],
  ['0,5', '0.5'],
  ['10.999', '10.99'],
  ['1.5.', '1.5'],
  ['1,000', '1000'],
  ['0,500', '0.50'],
  ['$1,000.50', '1000.50'],
  ['1 000,5', '1000.5'],
  ['1.000,50', '1000.50'],
  ['1.000.000', '1000000'],
  ['٢٥٫٥', '25.5'],
  ['abc', ''],
])('reads %s as %s where decimals follow a point', (text, amount) => {
  expect(typedAmount(text, '.')).toBe(amount);
});

it.each([
  ['1,000', '1.00'],
  ['1.000,50', '1000.50'],
  ['1.5', '1.5'],
  ['1.000', '1000'],
  ['1,000.50', '1000.50'],
  ['1,000,000', '1000000'],
])('reads %s as %s where decimals follow a comma', (text, amount) => {
  expect(typedAmount(text, ',')).toBe(amount);
});
