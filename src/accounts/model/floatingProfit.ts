import type { Decimal } from '../../core/decimal';

/** What the selected account's open trades have won or lost, moving with the prices; undefined without trades or before they are known. */
export interface FloatingProfit {
  readonly read: () => Decimal | undefined;
  readonly subscribe: (onChange: () => void) => () => void;
}
