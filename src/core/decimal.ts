import Big from 'big.js';
import { decimalMark } from './isDecimal';

/** Exact decimals for all prices and amounts, written without an exponent. */
Big.NE = -30;
Big.PE = 30;
Object.defineProperty(Big.prototype, decimalMark, { value: true });

export type Decimal = Big;
type DecimalSource = Big | string | number;

export const decimal = (value: DecimalSource): Decimal => new Big(value);

export const zero: Decimal = new Big(0);

/** `up` rounds away from zero, `down` towards it, `halfUp` to the nearest. */
export type Rounding = 'up' | 'down' | 'halfUp';

const modes: Record<Rounding, 0 | 1 | 3> = { down: 0, halfUp: 1, up: 3 };

export const round = (value: Decimal, digits: number, rounding: Rounding = 'halfUp'): Decimal => value.round(digits, modes[rounding]);

/** Undefined if the text is no plain number. */
export function parseDecimal(text: string): Decimal | undefined {
  const plain = text.trim().replace(',', '.');
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(plain) ? new Big(plain.replace(/^\+/, '').replace(/\.$/, '')) : undefined;
}

export const min = (a: Decimal, b: Decimal): Decimal => (a.lt(b) ? a : b);
export const max = (a: Decimal, b: Decimal): Decimal => (a.gt(b) ? a : b);
export const sum = (values: Iterable<Decimal>): Decimal => {
  let total = zero;
  for (const value of values) total = total.plus(value);
  return total;
};

/** Number of decimals of a step: 0.25 → 2. */
export const digitsOf = (step: Decimal): number => Math.max(0, step.c.length - 1 - step.e);
