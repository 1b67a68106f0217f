import type { Decimal } from '../core/decimal';

/** Colour of a profit or loss; none for zero. */
export const trendOf = (amount: Decimal): 'up' | 'down' | undefined => (amount.gt(0) ? 'up' : amount.lt(0) ? 'down' : undefined);
