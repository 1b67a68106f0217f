import { expect, it } from 'vitest';
import { readProvider } from './paymentServiceProvider';
import { paymentSystemsByCategory } from './paymentSystemsByCategory';

const provider = (id: number, sortOrder: number, category?: object) =>
  readProvider({ id, sortOrder, title: `Way ${id}`, minAmount: '10', maxAmount: 5000, ...(category && { category }) }, { currency: 'USD' });
const cards = { id: 2, title: 'Cards', sortOrder: 2 };
const banks = { id: 3, title: 'Banks', sortOrder: 1 };

const providers = [
  provider(1, 2, cards),
  provider(2, 1, cards),
  provider(3, 5),
  provider(4, 4, { id: 1, title: 'Misc', sortOrder: 0 }),
  provider(5, 3, banks),
];

it.each([
  [[], ['Banks 5', 'Cards 2 1', 'Other 4 3']],
  [['3', '1'], ['Cards 2 1']],
  [['1', '2', '3'], []],
])('without the categories %j', (forbidden, expected) => {
  const groups = paymentSystemsByCategory(providers, forbidden);
  expect(groups.map(({ category, providers: own }) => [category.title.defaultValue, ...own.map(({ id }) => id)].join(' '))).toEqual(
    expected,
  );
});
