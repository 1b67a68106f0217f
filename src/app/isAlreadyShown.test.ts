import { expect, it } from 'vitest';
import { isAlreadyShown } from './isAlreadyShown';

const history = '/trading-accounts/1001/history-activities';

it.each([
  ['/trading-accounts/1001/transaction-overview/tx-1', undefined, history, true],
  [history, undefined, history, true],
  ['/trading-accounts/10012/history-activities', undefined, history, false],
  ['/trading-accounts/1001/withdraws', undefined, history, false],
  ['/trading-accounts/1001/deposits/7/new', undefined, history, false],
  [history, undefined, '/1001/portfolio', false],
  [history, undefined, undefined, false],
  ['/1001/portfolio/7/edit', '/1001/portfolio', '/1001/portfolio', true],
  ['/1001/portfolio/7/edit', undefined, '/1001/portfolio', false],
])('%s and words about %s with news for %s: %s', (path, about, link, expected) => expect(isAlreadyShown(path, about, link)).toBe(expected));

it('an open payment page is followed by the page of its deposit', () => {
  expect(isAlreadyShown('/trading-accounts/1001/deposits/7/new', undefined, history, true)).toBe(true);
});
