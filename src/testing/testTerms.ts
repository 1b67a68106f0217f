import { decimal } from '../core/decimal';
import type { OrderTerms } from '../trading/model/orderRules';

/** Limits and prices of EURUSD. */
export const terms: OrderTerms = {
  symbol: 'EURUSD',
  digits: 5,
  tick: decimal('0.00001'),
  distance: decimal('0.00024'),
  contract: decimal(100000),
  lotMin: decimal('0.01'),
  lotMax: decimal(50),
  lotStep: decimal('0.01'),
  conversion: { steps: [], digits: 2 },
};
export const prices = { bid: decimal('1.08410'), ask: decimal('1.08422') };
