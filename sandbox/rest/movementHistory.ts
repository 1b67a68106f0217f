import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import { page } from '../http/page';
import type { Routes, UserCall } from '../http/routes';
import type { World } from '../world';
import { movementDetailsJson, movementJson } from './movementJson';
import { accountOf } from './paymentFields';

export function movementHistoryRoutes(routes: Routes, { market, money, store }: World): void {
  routes.user('GET', '/api/payments/v1/transactions-history', (call) => {
    const { client, language, query } = call;
    const account = accountOf(market, client, query, 'tradingAccountNumber');
    const [since, till] = [timeOf(query, 'since') ?? -Infinity, timeOf(query, 'till') ?? Infinity];
    const type = query.maybe('type', query.integer);
    const movements = store.state.movements
      .filter((each) => each.accountNumber === account.number && (type === undefined || each.type === type))
      .filter(({ date }) => date >= since && date <= till)
      .sort((a, b) => b.date - a.date);
    const { page: numbers, result } = page(movements, query, { number: 'pageNum', size: 'pageSize', usualSize: 10 });
    return { page: numbers, result: result.map((movement) => movementJson(movement, account.currency, language)) };
  });

  routes.user('GET', '/api/payments/v1/transactions-history/:id', (call: UserCall) => {
    const movement = money.find(call.parameter('id'));
    if (movement?.clientId !== call.client.id) throw new Failure(404);
    return movementDetailsJson(movement, market.ledger.account(movement.accountNumber)?.currency ?? 'USD', call.language);
  });
}

function timeOf(query: Fields, name: string): number | undefined {
  const text = query.maybe(name, query.text);
  if (text === undefined) return undefined;
  const time = Date.parse(/(Z|[+-]\d\d:\d\d)$/.test(text) ? text : `${text}Z`);
  if (Number.isNaN(time)) throw Failure.field(name, 'invalid_value');
  return time;
}
