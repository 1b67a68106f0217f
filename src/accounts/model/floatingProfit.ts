import type { Decimal } from '../../core/decimal';
import type { AccountFigures } from './account';

/** What the selected account's open trades have won or lost, moving with the prices; undefined without trades or before they are known. */
export interface FloatingProfit {
  readonly read: () => Decimal | undefined;
  /** Lots of these trades. */
  readonly volume: () => Decimal;
  readonly subscribe: (onChange: () => void) => () => void;
}

/**
 * Equity between two figures of the trading server. Undefined while these count other trades than there are: the profit of a
 * closed one has left the trades then, but is not in the balance yet, or the other way round.
 */
export function equityNow({ balance, equity, volume }: AccountFigures, floating: FloatingProfit): Decimal | undefined {
  if (!volume.eq(floating.volume())) return undefined;
  const profit = floating.read();
  return profit ? balance.plus(profit) : equity;
}
