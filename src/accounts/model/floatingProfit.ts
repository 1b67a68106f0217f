import type { Decimal } from '../../core/decimal';

/** Profit of the active account's open trades at current prices. Undefined without trades, and until they are loaded. */
export interface FloatingProfit {
  readonly read: () => Decimal | undefined;
  readonly subscribe: (onChange: () => void) => () => void;
}
