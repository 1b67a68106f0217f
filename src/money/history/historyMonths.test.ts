import { expect, it } from 'vitest';
import type { TransactionRecord } from '../model/transaction';
import { headingHeight, historyMonths, usualRowHeight as rowHeight, rowsBetween } from './historyMonths';

const transactions = [new Date(2026, 2, 31, 23, 59), new Date(2026, 2, 1), new Date(2026, 1, 28), new Date(2025, 1, 28)].map(
  (date, id) => ({ id: String(id), date }) as TransactionRecord,
);
const months = historyMonths(transactions);

it('groups transactions by month in the user’s time zone', () => {
  expect(months.map(({ date, start, transactions }) => [date, start, transactions.length])).toEqual([
    [new Date(2026, 2), 0, 2],
    [new Date(2026, 1), 2, 1],
    [new Date(2025, 1), 3, 1],
  ]);
});

it.each([
  ['above the list', -500, 0, 0, 0],
  ['the first heading', 0, 10, 0, 0],
  ['both rows of a month', headingHeight, headingHeight + 2 * rowHeight - 1, 0, 1],
  ['the end of one month and the heading of the next', headingHeight + rowHeight + 10, headingHeight + 2 * rowHeight + 10, 1, 2],
  ['below the list', 5000, 6000, 3, 3],
])('finds the visible rows: %s', (_, top, bottom, first, last) => {
  expect(rowsBetween(months, top, bottom, rowHeight)).toEqual([first, last]);
});
