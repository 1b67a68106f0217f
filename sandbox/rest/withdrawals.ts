import type Big from 'big.js';
import { isUsable, type Limits } from '../clients/money';
import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import type { Routes } from '../http/routes';
import { moneyText } from '../market/rates';
import type { World } from '../world';
import { type Destination, destinationsJson, destinationTitles } from './destinations';
import { accountOf, purseOf } from './paymentFields';

/** Withdrawals, transfers, and the limits of all movements. */
export function withdrawalRoutes(routes: Routes, { market, money }: World): void {
  routes.user('GET', '/api/payments/v2/validate-transaction', ({ client, query }) => {
    const type = query.oneOf('type', [0, 1, 2]);
    const from = purseOf(market, client, query);
    const currency = from === 'wallet' ? 'USD' : from.currency;
    if (type === 0) {
      const allowed = from !== 'wallet' && isUsable(from);
      return { allowed, reason: allowed ? null : 'restricted', minAmount: '10', maxAmount: '5000', currency };
    }
    const limits = money.limits(client, from, type === 2 ? accountOf(market, client, query, 'toAccountNumber') : undefined);
    return {
      allowed: limits.allowed,
      reason: limits.reason,
      minAmount: limits.min.toFixed(),
      maxAmount: moneyText(limits.max, currency),
      currency,
    };
  });

  routes.user('GET', '/api/payments/v1/withdrawal/destination-types', ({ client }) => destinationsJson(client));

  routes.user('POST', '/api/payments/v1/withdrawal', ({ body, client }) => {
    const from = purseOf(market, client, body);
    const destination = body.text('destinationType');
    if (!client.destinations.includes(destination)) throw Failure.field('destinationType', 'invalid_value');
    const amount = allowedAmount(body, money.limits(client, from));
    return { transactionId: money.withdraw(client, from, amount, destinationTitles[destination as Destination]).id };
  });

  routes.user('POST', '/api/payments/v1/transfer', ({ body, client }) => {
    const from = purseOf(market, client, body);
    const to = accountOf(market, client, body, 'toAccountNumber');
    if (from === to) throw Failure.field('toAccountNumber', 'invalid_value');
    const [out, received] = money.transfer(client, from, to, allowedAmount(body, money.limits(client, from, to)));
    return { transactionOutId: out.id, ...(received && { transactionInId: received.id }) };
  });
}

function allowedAmount(body: Fields, { allowed, reason, min, max, currency }: Limits): Big {
  const amount = body.decimal('amount');
  if (reason === 'account_not_verified' || reason === 'restricted')
    throw Failure.field('fromAccountNumber', 'prohibited_restriction', { attribute: 'amount' });
  if (amount.lte(0) || !amount.eq(moneyText(amount, currency))) throw Failure.field('amount', 'invalid_amount');
  if (!allowed || amount.lt(min) || amount.gt(max)) {
    throw Failure.field('amount', 'min_max_restriction', { min: min.toFixed(), max: moneyText(max, currency) });
  }
  return amount;
}
