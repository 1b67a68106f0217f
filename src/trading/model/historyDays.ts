import { type Decimal, zero } from '../../core/decimal';
import { groupBy } from '../../core/groupBy';
import { isTrade } from './portfolio';
import type { TradeRecord } from './tradingHub';

/** Trades that were closed on one day in local time, newest first. */
export interface HistoryDay {
  /** Noon: no daylight saving change can shift it to another day. */
  readonly date: Date;
  readonly records: readonly ClosedTrade[];
  readonly profit: Decimal;
  /** Absolute value. */
  readonly loss: Decimal;
  readonly total: Decimal;
}

export interface ClosedTrade extends TradeRecord {
  readonly closeTime: Date;
}

const closedStates: readonly TradeRecord['state'][] = ['closedNormal', 'closedPart', 'closedBy'];

export const isClosedTrade = (record: TradeRecord): boolean => isTrade(record) && closedStates.includes(record.state);
export const hasCloseTime = (record: TradeRecord): record is ClosedTrade => record.closeTime !== undefined;

function dayOf(records: readonly ClosedTrade[], { closeTime }: ClosedTrade): HistoryDay {
  let profit = zero;
  let loss = zero;
  for (const record of records) {
    if (record.profit.lt(0)) loss = loss.minus(record.profit);
    else profit = profit.plus(record.profit);
  }
  const date = new Date(closeTime.getFullYear(), closeTime.getMonth(), closeTime.getDate(), 12);
  return { date, records, profit, loss, total: profit.minus(loss) };
}

/** Newest day first. Days that have not changed since `before` stay the same objects. */
export function historyDays(trades: readonly ClosedTrade[], before: readonly HistoryDay[] = []): readonly HistoryDay[] {
  const newestFirst = trades.toSorted((a, b) => b.closeTime.getTime() - a.closeTime.getTime() || b.id - a.id);
  const days = groupBy(newestFirst, ({ closeTime }) => closeTime.toDateString());
  const known = new Map(before.map((day) => [day.date.toDateString(), day]));
  return [...days].flatMap(([date, records]) => {
    const day = known.get(date);
    if (day?.records.length === records.length && records.every((record, index) => record === day.records[index])) return [day];
    return records[0] ? [dayOf(records, records[0])] : [];
  });
}
