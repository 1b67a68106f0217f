import { warn } from '../../../core/wire/json';
import { optionalDecimal } from '../../../core/wire/readDecimal';

/** Number of decimals of a price; undefined if the broker sends none that can be used. */
export function readDigits(value: unknown, method: string): number | undefined {
  const digits = optionalDecimal(value, method)?.toNumber();
  if (digits === undefined || (Number.isInteger(digits) && digits >= 0 && digits <= 15)) return digits;
  return warn(`as for method = ${method} - no number of decimals`);
}
