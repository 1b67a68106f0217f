import { expect, it } from 'vitest';
import { pastedNumber } from './pastedNumber';

it.each([
  ['2,350.10', '.', '2350.10'],
  ['2.350,10', '.', '2350.10'],
  ['2,350', '.', '2350'],
  ['2,350', ',', '2.350'],
  ['150.520', ',', '150.520'],
  ['0,010', '.', '0.010'],
  ['$ 1.08422 ', '.', '1.08422'],
  ['1,234,567', ',', '1234567'],
])('reads %j, with "%s" before decimals, as %s', (text, mark, number) => expect(pastedNumber(text, mark)).toBe(number));
