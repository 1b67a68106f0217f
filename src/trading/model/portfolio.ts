import { groupBy } from '../../core/groupBy';
import { isEqual } from '../../core/isEqual';
import { isPendingType, sideOf } from './orderRules';
import type { TradeRecord } from './tradingHub';

/** The trades or the pending orders of one instrument. */
export interface SymbolGroup {
  readonly symbol: string;
  readonly records: readonly TradeRecord[];
}

/** What an account holds. The profits in its records are as old as the records: the moving ones are in LiveProfits. */
export interface Portfolio {
  readonly accountId: string;
  readonly records: readonly TradeRecord[];
  readonly trades: readonly SymbolGroup[];
  readonly orders: readonly SymbolGroup[];
}

export const isOpen = ({ state }: TradeRecord): boolean => state === 'openNormal' || state === 'openRemand' || state === 'openRestored';
export const isTrade = ({ type }: TradeRecord): boolean => !isPendingType(type) && sideOf(type) !== undefined;
const isOrder = ({ type }: TradeRecord): boolean => isPendingType(type);

/** Groups stand in the order in which the broker first names their instruments. A group without a change stays the same object. */
function group(records: readonly TradeRecord[], last: readonly SymbolGroup[]): readonly SymbolGroup[] {
  const bySymbol = groupBy(records, ({ symbol }) => symbol);
  const groups = [...bySymbol].map(([symbol, own]): SymbolGroup => {
    const before = last.find((each) => each.symbol === symbol);
    return before && isSameList(before.records, own) ? before : { symbol, records: own };
  });
  return isSameList(last, groups) ? last : groups;
}

const isSameList = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((item, i) => Object.is(item, b[i]));

/**
 * The portfolio after a new list from the broker. The list comes twice a second and differs mostly in profits, which move on
 * their own road: all else that is as it was keeps its identity, so that screens draw only what changed.
 */
export function updatePortfolio(last: Portfolio | undefined, accountId: string, records: readonly TradeRecord[]): Portfolio {
  const before = last?.accountId === accountId ? last : { accountId, records: [], trades: [], orders: [] };
  const known = new Map(before.records.map((record) => [record.id, record]));
  const kept = records.filter(isOpen).map((record) => {
    const old = known.get(record.id);
    return old && isEqual({ ...record, profit: old.profit }, old) ? old : record;
  });
  if (before === last && isSameList(kept, last.records)) return last;
  return {
    accountId,
    records: kept,
    trades: group(kept.filter(isTrade), before.trades),
    orders: group(kept.filter(isOrder), before.orders),
  };
}
