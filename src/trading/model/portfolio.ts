import { groupBy } from '../../core/groupBy';
import { isEqual } from '../../core/isEqual';
import { isPendingType, sideOf } from './orderRules';
import type { TradeRecord } from './tradingHub';

/** Trades or pending orders of one instrument. */
export interface SymbolGroup {
  readonly symbol: string;
  readonly records: readonly TradeRecord[];
}

/** Open trades and pending orders. Profits in the records are old; `LiveProfits` has the current ones. */
export interface Portfolio {
  readonly accountId: string;
  readonly records: readonly TradeRecord[];
  readonly trades: readonly SymbolGroup[];
  readonly orders: readonly SymbolGroup[];
}

export const isOpen = ({ state }: TradeRecord): boolean => state === 'openNormal' || state === 'openRemand' || state === 'openRestored';
export const isTrade = ({ type }: TradeRecord): boolean => !isPendingType(type) && sideOf(type) !== undefined;
const isOrder = ({ type }: TradeRecord): boolean => isPendingType(type);

/**
 * Groups keep their places, so that nothing moves under the finger when a trade closes; new instruments follow at the end. An
 * unchanged group stays the same object.
 */
function group(records: readonly TradeRecord[], last: readonly SymbolGroup[]): readonly SymbolGroup[] {
  const bySymbol = groupBy(records, ({ symbol }) => symbol);
  const symbols = new Set([...last.map(({ symbol }) => symbol).filter((symbol) => bySymbol.has(symbol)), ...bySymbol.keys()]);
  const groups = [...symbols].map((symbol): SymbolGroup => {
    const own = bySymbol.get(symbol) ?? [];
    const before = last.find((each) => each.symbol === symbol);
    return before && isSameList(before.records, own) ? before : { symbol, records: own };
  });
  return isSameList(last, groups) ? last : groups;
}

const isSameList = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((item, i) => Object.is(item, b[i]));

/**
 * Applies a new list from the broker. It arrives twice a second and mostly differs in profits, which are updated separately:
 * unchanged parts keep their identity, so that screens render only changes.
 */
export function updatePortfolio(last: Portfolio | undefined, accountId: string, records: readonly TradeRecord[]): Portfolio {
  const before = last?.accountId === accountId ? last : { accountId, records: [], trades: [], orders: [] };
  const known = new Map(before.records.map((record) => [record.id, record]));
  const kept = records.filter(isOpen).map((record) => {
    const old = known.get(record.id);
    return old && isEqual({ ...record, profit: old.profit }, old) ? old : record;
  });
  // Brokers list them in any order, and rows must not jump.
  kept.sort((a, b) => a.id - b.id);
  if (before === last && isSameList(kept, last.records)) return last;
  return {
    accountId,
    records: kept,
    trades: group(kept.filter(isTrade), before.trades),
    orders: group(kept.filter(isOrder), before.orders),
  };
}
