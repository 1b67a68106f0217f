import { expect, it } from 'vitest';
import type { TransactionRecord } from './transaction';
import { mergeHistory, type TransactionHistory } from './transactionHistory';

/** Transactions named by letters, newest first, the number of older ones, and the total. */
const part = ([ids, older, total]: readonly [string, number, number]): TransactionHistory => ({
  transactions: [...ids].map((id) => ({ id, date: new Date(0), status: 'paid' }) as TransactionRecord),
  older,
  total,
});

it.each([
  ['the next page', ['def', 3, 6], ['cba', 0, 6], 'defcba'],
  ['the next page after news', ['def', 3, 6], ['fcb', 1, 7], 'defcb'],
  ['a newer beginning', ['def', 3, 6], ['xde', 4, 7], 'xdef'],
  ['only news, as many as fit on the page', ['def', 3, 6], ['xyz', 6, 9], 'xyzdef'],
  ['more news than fit on the page', ['def', 3, 6], ['xyz', 7, 10], undefined],
  ['a page from the middle', ['defcba', 0, 6], ['fcb', 1, 6], 'defcba'],
  ['a page too far down', ['def', 3, 6], ['ba', 0, 6], undefined],
  ['a history that lost one and gained one', ['defcba', 0, 6], ['xde', 3, 6], undefined],
  ['a history that lost one', ['defcba', 0, 6], ['dec', 2, 5], undefined],
  ['a history that is empty now', ['d', 0, 1], ['', 0, 0], undefined],
] as const)('merges %s', (_, known, page, expected) => {
  expect(
    mergeHistory(part(known), part(page))
      ?.transactions.map(({ id }) => id)
      .join(''),
  ).toBe(expected);
});

it('keeps unchanged entries identical, so that they do not render again', () => {
  const known = part(['defcba', 0, 6]);
  expect(mergeHistory(known, part(['def', 3, 6]))).toBe(known);
  expect(mergeHistory(known, part(['xde', 4, 7]))?.transactions[1]).toBe(known.transactions[0]);
});
