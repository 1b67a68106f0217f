import type { Decimal } from '../core/decimal';

/** Which of the two colours of money an amount stands in; zero has none. */
export const trendOf = (amount: Decimal): 'up' | 'down' | undefined => (amount.gt(0) ? 'up' : amount.lt(0) ? 'down' : undefined);
