import { expect, it } from 'vitest';
import { pageMotion } from './pageMotion';
import { pages } from './pages';

const { markets, terminal, deposits, transactionOverview: transaction } = pages;

it.each([
  ['a page above the tabs', markets, terminal, 'open', '', ['open', 'inner']],
  ['a page over all', markets, deposits, 'open', '', ['open', 'whole']],
  ['the way back', deposits, markets, 'return', '', ['return', 'whole']],
  ['another tab', markets, terminal, undefined, '', false],
  ['the first page', undefined, markets, 'open', '', false],
  ['a transaction of money', deposits, transaction, 'open', '', ['open', 'whole', 'swift']],
  ['a transaction in place of its form', deposits, transaction, undefined, '', ['open', 'whole', 'swift']],
  ['a transaction after its payment', deposits, transaction, 'open', '?show-open-transition=false', false],
  ['the way back from a transaction', transaction, deposits, 'return', '', ['return', 'whole', 'swift']],
] as const)('%s', (_, from, to, motion, search, types) => {
  expect(pageMotion({ from, to, motion, search })).toEqual(types);
});
