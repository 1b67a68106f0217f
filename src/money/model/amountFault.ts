import { type Decimal, round } from '../../core/decimal';
import type { MovementLimits } from './movementLimits';

/** Why an amount cannot be moved. */
export type AmountFault = { readonly kind: 'most' | 'least'; readonly limit: Decimal } | { readonly kind: 'fraction' };

type Bounds = Pick<MovementLimits, 'least' | 'most'>;

/** The limits in the steps in which an amount can be given: never outside the broker's own. */
export const inSteps = ({ least, most }: Bounds, digits: number): Bounds => ({
  least: least && round(least, digits, 'up'),
  most: most && round(most, digits, 'down'),
});

/** Nothing is wrong with an amount that is not there yet. */
export function amountFault(amount: Decimal, limits: Bounds, digits = 2): AmountFault | undefined {
  const { least, most } = inSteps(limits, digits);
  if (!amount.eq(round(amount, digits))) return { kind: 'fraction' };
  if (most && amount.gt(most)) return { kind: 'most', limit: most };
  if (least && amount.gt(0) && amount.lt(least)) return { kind: 'least', limit: least };
  return undefined;
}
