import { type Decimal, round } from '../../core/decimal';
import type { PaymentLimits } from './paymentLimits';

/** Why an amount cannot be moved. */
export type AmountFault = { readonly kind: 'max' | 'min'; readonly limit: Decimal } | { readonly kind: 'fraction' };

type Bounds = Pick<PaymentLimits, 'min' | 'max'>;

/** Rounds limits to valid steps, never beyond the broker's limits. */
export const inSteps = ({ min, max }: Bounds, digits: number): Bounds => ({
  min: min && round(min, digits, 'up'),
  max: max && round(max, digits, 'down'),
});

/** An empty amount is no error. */
export function amountFault(amount: Decimal, limits: Bounds, digits = 2): AmountFault | undefined {
  const { min, max } = inSteps(limits, digits);
  if (!amount.eq(round(amount, digits))) return { kind: 'fraction' };
  if (max && amount.gt(max)) return { kind: 'max', limit: max };
  if (min && amount.gt(0) && amount.lt(min)) return { kind: 'min', limit: min };
  return undefined;
}
