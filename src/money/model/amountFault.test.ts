import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import { amountFault } from './amountFault';

const limits = { min: decimal('10'), max: decimal('1234.567') };

it.each([
  ['0', 2, undefined],
  ['9.99', 2, 'min 10'],
  ['10', 2, undefined],
  ['1234.56', 2, undefined],
  ['1234.57', 2, 'max 1234.56'],
  ['10.5', 0, 'fraction'],
  ['1234', 0, undefined],
  ['1235', 0, 'max 1234'],
])('validates %s with %i decimals', (amount, digits, expected) => {
  const fault = amountFault(decimal(amount), limits, digits);
  expect(fault && ('limit' in fault ? `${fault.kind} ${fault.limit.toFixed()}` : fault.kind)).toBe(expected);
});

it('has no minimum if the broker gives none', () => {
  expect(amountFault(decimal('0.01'), { min: undefined, max: decimal(5) })).toBeUndefined();
  expect(amountFault(decimal('0.01'), { min: decimal('0.001'), max: decimal(5) })).toBeUndefined();
});
