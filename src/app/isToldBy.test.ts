import { expect, it } from 'vitest';
import { isToldBy } from './isToldBy';

const history = '/trading-accounts/1001/history-activities';

it.each([
  ['/trading-accounts/1001/transaction-overview/tx-1', history, true],
  [history, history, true],
  ['/trading-accounts/10012/history-activities', history, false],
  ['/trading-accounts/1001/withdraws', history, false],
  [history, '/1001/portfolio', false],
  [history, undefined, false],
])('%s with news for %s: %s', (path, link, expected) => expect(isToldBy(path, link)).toBe(expected));
