import { expect, it } from 'vitest';
import { pageMotion } from './pageMotion';
import { pages } from './pages';

const { markets, terminal, deposits, transactionOverview: movement } = pages;

it.each([
  ['a page above the tabs', markets, terminal, 'open', '', ['open', 'inner']],
  ['a page over all', markets, deposits, 'open', '', ['open', 'whole']],
  ['the way back', deposits, markets, 'return', '', ['return', 'whole']],
  ['another tab', markets, terminal, undefined, '', false],
  ['the first page', undefined, markets, 'open', '', false],
  ['a movement of money', deposits, movement, 'open', '', ['open', 'whole', 'swift']],
  ['a movement in place of its form', deposits, movement, undefined, '', ['open', 'whole', 'swift']],
  ['a movement after its payment', deposits, movement, 'open', '?show-open-transition=false', false],
  ['the way back from a movement', movement, deposits, 'return', '', ['return', 'whole', 'swift']],
] as const)('%s', (_, from, to, motion, search, types) => {
  expect(pageMotion({ from, to, motion, search })).toEqual(types);
});
