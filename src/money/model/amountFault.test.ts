import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import { amountFault } from './amountFault';

const limits = { least: decimal('10'), most: decimal('1234.567') };

it.each([
  ['0', 2, undefined],
  ['9.99', 2, 'least 10'],
  ['10', 2, undefined],
  ['1234.56', 2, undefined],
  ['1234.57', 2, 'most 1234.56'],
  ['10.5', 0, 'fraction'],
  ['1234', 0, undefined],
  ['1235', 0, 'most 1234'],
])('validates %s with %i decimals', (amount, digits, expected) => {
  const fault = amountFault(decimal(amount), limits, digits);
  expect(fault && ('limit' in fault ? `${fault.kind} ${fault.limit.toFixed()}` : fault.kind)).toBe(expected);
});

it('has no minimum if the broker gives none', () => {
  expect(amountFault(decimal('0.01'), { least: undefined, most: decimal(5) })).toBeUndefined();
  expect(amountFault(decimal('0.01'), { least: decimal('0.001'), most: decimal(5) })).toBeUndefined();
});
