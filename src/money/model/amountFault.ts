import { type Decimal, round } from '../../core/decimal';
import type { PaymentLimits } from './paymentLimits';

/** Why an amount cannot be moved. */
export type AmountFault = { readonly kind: 'most' | 'least'; readonly limit: Decimal } | { readonly kind: 'fraction' };

type Bounds = Pick<PaymentLimits, 'least' | 'most'>;

/** Rounds limits to valid steps, never beyond the broker's limits. */
export const inSteps = ({ least, most }: Bounds, digits: number): Bounds => ({
  least: least && round(least, digits, 'up'),
  most: most && round(most, digits, 'down'),
});

/** An empty amount is no error. */
export function amountFault(amount: Decimal, limits: Bounds, digits = 2): AmountFault | undefined {
  const { least, most } = inSteps(limits, digits);
  if (!amount.eq(round(amount, digits))) return { kind: 'fraction' };
  if (most && amount.gt(most)) return { kind: 'most', limit: most };
  if (least && amount.gt(0) && amount.lt(least)) return { kind: 'least', limit: least };
  return undefined;
}
