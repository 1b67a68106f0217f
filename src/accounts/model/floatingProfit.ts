import type { Decimal } from '../../core/decimal';
import type { AccountFigures } from './account';

/** Profit of the active account's open trades at current prices. Undefined without trades, and until they are loaded. */
export interface FloatingProfit {
  readonly read: () => Decimal | undefined;
  /** Total lots of these trades. */
  readonly volume: () => Decimal;
  readonly subscribe: (onChange: () => void) => () => void;
}

/**
 * Current equity between two messages of the trading server. Undefined if the figures and the trades disagree: a closed
 * trade has left one of them, but not the other yet.
 */
export function equityNow({ balance, equity, volume }: AccountFigures, floating: FloatingProfit): Decimal | undefined {
  if (!volume.eq(floating.volume())) return undefined;
  const profit = floating.read();
  return profit ? balance.plus(profit) : equity;
}
