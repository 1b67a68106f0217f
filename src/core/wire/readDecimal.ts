import { type Decimal, decimal } from '../decimal';
import { kindOf, RequiredCastException, warn } from './json';

const noDecimal = new Set(['', 'null', ',', '.']);

/** An exact decimal from a string or number; several strings mean "none". */
export function optionalDecimal(value: unknown, method = 'asDecimal'): Decimal | undefined {
  if (value === undefined || value === null) return undefined;
  const text = typeof value === 'number' ? String(value) : value;
  if (typeof text !== 'string') return warn(`as for method = ${method} - and type = decimal not applyed for ${kindOf(value)}`);
  const trimmed = text.trim().replace(/(\d),$/, '$1');
  if (noDecimal.has(trimmed)) return undefined;
  // Limits the exponent: a malicious response could otherwise create a number with a million digits.
  if (/^-?\d{1,30}(\.\d{1,30})?(e[+-]?\d{1,2})?$/i.test(trimmed)) return decimal(trimmed);
  return warn(`as for method = ${method} - and type = decimal not applyed for text`);
}

export function requiredDecimal(value: unknown, method = 'asrDecimal'): Decimal {
  const number = optionalDecimal(value, method);
  if (number) return number;
  throw new RequiredCastException(`as required for method = ${method} - and type = decimal not applyed for ${kindOf(value)}`);
}
