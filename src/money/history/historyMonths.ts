import type { TransactionRecord } from '../model/transaction';

/** Heights in pixels, so that positions are known without rendering. All rows scale equally with the text size. */
export const usualRowHeight = 64;
export const headingHeight = 44;

export interface HistoryMonth {
  /** Start of the month. */
  readonly date: Date;
  /** Number of transactions above the month. */
  readonly start: number;
  readonly transactions: readonly TransactionRecord[];
}

/** Newest first. Transactions with the same time keep the broker's order. */
export function historyMonths(transactions: readonly TransactionRecord[]): readonly HistoryMonth[] {
  const months: (HistoryMonth & { readonly transactions: TransactionRecord[] })[] = [];
  transactions
    .toSorted((a, b) => b.date.getTime() - a.date.getTime())
    .forEach((transaction, index) => {
      const last = months.at(-1);
      if (last && transaction.date >= last.date) last.transactions.push(transaction);
      else {
        const date = new Date(transaction.date.getFullYear(), transaction.date.getMonth());
        months.push({ date, start: index, transactions: [transaction] });
      }
    });
  return months;
}

/** The range of transactions between two scroll positions. */
export function rowsBetween(
  months: readonly HistoryMonth[],
  top: number,
  bottom: number,
  rowHeight: number,
): readonly [first: number, last: number] {
  let height = 0;
  let first: number | undefined;
  let last = 0;
  for (const { start, transactions } of months) {
    const rowAt = (place: number): number => start + Math.floor((place - height - headingHeight) / rowHeight);
    const end = height + headingHeight + transactions.length * rowHeight;
    if (first === undefined && end > top) first = Math.max(start, rowAt(top));
    if (height > bottom) break;
    last = Math.min(start + transactions.length - 1, Math.max(start, rowAt(bottom)));
    height = end;
  }
  return [first ?? last, last];
}
