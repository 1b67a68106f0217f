import { isEqual } from '../../core/isEqual';
import type { PagedTransactions, TransactionRecord } from './transaction';

/**
 * A part of an account's history without gaps, newest first. New transactions are only added at the top, so every transaction has
 * a permanent position counted from the oldest. These positions connect pages, whenever they were requested.
 */
export interface TransactionHistory {
  readonly transactions: readonly TransactionRecord[];
  /** Number of transactions below this part. */
  readonly older: number;
  /** Total number. */
  readonly total: number;
}

/** Number of transactions above this part. */
export const newerThan = ({ transactions, older, total }: TransactionHistory): number => total - older - transactions.length;

export function historyOf({ pageInfo: { pageNumber, pageSize, total }, transactions }: PagedTransactions): TransactionHistory {
  return { transactions, older: Math.max(0, total - (pageNumber - 1) * pageSize - transactions.length), total };
}

const newestPlace = ({ transactions, older }: TransactionHistory): number => older + transactions.length;

/**
 * Merges a newer page into the known history; unchanged transactions keep their identity. Undefined if they do not fit: then
 * the broker's history is a different one.
 */
export function mergeHistory(known: TransactionHistory, page: TransactionHistory): TransactionHistory | undefined {
  const [knownEnd, pageEnd] = [newestPlace(known), newestPlace(page)];
  const hasGap = page.older > knownEnd || known.older > pageEnd;
  if (hasGap || page.total < knownEnd) return undefined;

  const above = known.transactions.slice(0, Math.max(0, knownEnd - pageEnd));
  const below = known.transactions.slice(Math.max(0, knownEnd - page.older));
  const replaced = known.transactions.slice(above.length, known.transactions.length - below.length);
  const offset = Math.max(0, pageEnd - knownEnd);
  if (replaced.some(({ id }, i) => page.transactions[offset + i]?.id !== id)) return undefined;

  const rows = page.transactions.map((row, i) => {
    const before = replaced[i - offset];
    return before && isEqual(before, row) ? before : row;
  });
  const transactions = [...above, ...rows, ...below];
  if (new Set(transactions.map(({ id }) => id)).size < transactions.length) return undefined;
  const isSame = page.total === known.total && rows.length === replaced.length && rows.every((row, i) => row === replaced[i]);
  return isSame ? known : { transactions, older: Math.min(known.older, page.older), total: page.total };
}
