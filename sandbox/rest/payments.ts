import Big from 'big.js';
import { isUsable, type Limits, type Purse } from '../clients/money';
import type { Client, DepositOrder } from '../clients/state';
import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import { page } from '../http/page';
import type { Call, Routes, UserCall } from '../http/routes';
import type { TradingAccount } from '../market/accounts';
import type { World } from '../world';
import { accountTypes } from './accountTypes';
import { type Destination, destinationsJson, destinationTitles } from './destinations';
import { movementDetailsJson, movementJson } from './movementJson';
import { type PaymentSystem, paymentFormJson, paymentSystemJson, paymentSystems } from './paymentSystems';
import { ownAccount } from './tradingAccounts';

const fixedRates = new Map(Object.entries({ MYR: '4.40', THB: '35.0', VND: '25000', IDR: '16000', KRW: '1350', BRL: '5.00', TRY: '34.0' }));
const quoted = ['EUR', 'GBP', 'AUD', 'NZD', 'JPY', 'CHF', 'CAD', 'SGD', 'MXN', 'ZAR'];
/** Currencies without a smaller unit. */
const whole = ['JPY', 'KRW', 'VND', 'IDR'];
const wallet = 2;
/** By how much rates may have moved since the client converted the amount. */
const drift = 0.05;

export function paymentRoutes(routes: Routes, { inspections, market, money, store }: World): void {
  const accountOf = (client: Client, fields: Fields, name: string): TradingAccount => {
    const account = ownAccount(market.accountsOf(client.id), fields.integer(name));
    if (!account) throw Failure.field(name, 'account_not_found');
    return account;
  };
  const purseOf = (client: Client, fields: Fields): Purse =>
    fields.oneOf('fromType', [1, wallet]) === wallet ? 'wallet' : accountOf(client, fields, 'fromAccountNumber');

  routes.user('GET', '/api/payments/v2/validate-transaction', ({ client, query }) => {
    const type = query.oneOf('type', [0, 1, 2]);
    const from = purseOf(client, query);
    if (type === 0) {
      const allowed = from !== 'wallet' && isUsable(from);
      return { allowed, reason: allowed ? null : 'restricted', minAmount: '10', maxAmount: '5000', currency: 'USD' };
    }
    const limits = money.limits(client, from, type === 2 ? accountOf(client, query, 'toAccountNumber') : undefined);
    return {
      allowed: limits.allowed,
      reason: limits.reason,
      minAmount: limits.least.toFixed(),
      maxAmount: limits.most.toFixed(2),
      currency: 'USD',
    };
  });

  routes.user('GET', '/api/payments/v1/deposit/psps', ({ client, query }) =>
    accountOf(client, query, 'tradingAccountNumber').live ? paymentSystems.map((system) => paymentSystemJson(system)) : [],
  );

  routes.user('GET', '/api/payments/v1/deposit/psps/:id', (call) => {
    const system = paymentSystems.find(({ id }) => String(id) === call.parameter('id'));
    if (!system || !accountOf(call.client, call.query, 'tradingAccountNumber').live) throw new Failure(404);
    return paymentFormJson(
      system,
      call.client,
      call.query.maybe('currency', (name) => call.query.oneOf(name, system.currencies)),
    );
  });

  const unitsPerUsd = (currency: string): Big | undefined => {
    const fixed = fixedRates.get(currency);
    if (fixed) return new Big(fixed);
    if (currency === 'USD') return new Big(1);
    if (!quoted.includes(currency)) return undefined;
    const { times, by } = market.usdRate(currency);
    return by.div(times);
  };

  routes.user('GET', '/api/payments/v1/currency-rate', ({ query }) => {
    const isWithdrawal = query.oneOf('transactionType', [0, 1]) === 1;
    const [from, to] = [query.text('fromCurrency'), query.text('toCurrency')];
    const amount = query.decimal('amount');
    const [perFrom, perTo] = [unitsPerUsd(from), unitsPerUsd(to)];
    if (!perFrom) throw Failure.field('fromCurrency', 'invalid_value');
    if (!perTo) throw Failure.field('toCurrency', 'invalid_value');
    const rate = perTo.div(perFrom);
    return {
      fromCurrency: from,
      toCurrency: to,
      rate: rate.toPrecision(6),
      fromAmount: amount.toFixed(),
      // A withdrawal is paid out in whole cents, and never more than was taken.
      toAmount: amount.times(rate).toFixed(whole.includes(to) ? 0 : 2, isWithdrawal ? Big.roundDown : Big.roundHalfUp),
      commission: '0',
    };
  });

  routes.user('GET', '/api/payments/v1/deposit-reference/first-deposit-limits', ({ query }) => {
    const type = accountTypes[query.integer('tradingAccountType')];
    if (!type) throw Failure.field('tradingAccountType', 'trading_account_type_unavailable');
    return { minAmount: type.firstDeposit, maxAmount: null };
  });

  routes.user('POST', '/api/payments/v2/deposit', (call) => {
    const { body, client, origin } = call;
    const system = paymentSystems.find(({ id }) => id === body.integer('pspId'));
    if (!system) throw Failure.field('pspId', 'invalid_value');
    const account = accountOf(client, body, 'tradingAccountNumber');
    if (!isUsable(account)) throw Failure.field('tradingAccountNumber', 'prohibited_restriction', { attribute: 'tradingAccountNumber' });
    const order = depositOrder(call, system, account);
    const worth = new Big(order.accountAmount).times(unitsPerUsd(order.currency) ?? 0);
    const leeway = order.currency === 'USD' ? 0 : worth.times(drift);
    if (worth.minus(order.amount).abs().gt(leeway)) throw Failure.field('paymentAmount', 'invalid_amount');
    if (client.statusNumber !== 2 || system.first === 'documents') return { kycStatus: 1 };
    if (system.first === 'refusal') throw Failure.code('full_name_invalid');
    if (system.first === 'liveness') {
      if (client.livenessFailed) {
        client.livenessFailed = false;
        return { kycStatus: 3 };
      }
      const inspection = inspections.open(client, call.request.ip, order);
      return { kycStatus: 2, inspectionId: inspection.id, inspectionData: inspection.signed };
    }
    const { id } = money.deposit(client, account, order);
    return { kycStatus: 0, transactionId: id, url: `${origin}/pay/${id}` };
  });

  routes.user('GET', '/api/payments/v1/withdrawal/destination-types', ({ client }) => destinationsJson(client));

  routes.user('POST', '/api/payments/v1/withdrawal', ({ body, client }) => {
    const from = purseOf(client, body);
    const destination = body.text('destinationType');
    if (!client.destinations.includes(destination)) throw Failure.field('destinationType', 'invalid_value');
    const amount = allowedAmount(body, money.limits(client, from));
    return { transactionId: money.withdraw(client, from, amount, destinationTitles[destination as Destination]).id };
  });

  routes.user('POST', '/api/payments/v1/transfer', ({ body, client }) => {
    const from = purseOf(client, body);
    const to = accountOf(client, body, 'toAccountNumber');
    if (from === to) throw Failure.field('toAccountNumber', 'invalid_value');
    const [out, received] = money.transfer(client, from, to, allowedAmount(body, money.limits(client, from, to)));
    return { transactionOutId: out.id, ...(received && { transactionInId: received.id }) };
  });

  routes.user('GET', '/api/payments/v1/transactions-history', (call) => {
    const { client, query } = call;
    const account = accountOf(client, query, 'tradingAccountNumber');
    const [since, till] = [timeOf(query, 'since') ?? -Infinity, timeOf(query, 'till') ?? Infinity];
    const type = query.maybe('type', query.integer);
    const movements = store.state.movements
      .filter((each) => each.accountNumber === account.number && (type === undefined || each.type === type))
      .filter(({ date }) => date >= since && date <= till)
      .sort((a, b) => b.date - a.date);
    const { page: numbers, result } = page(movements, query, { number: 'pageNum', size: 'pageSize', usualSize: 10 });
    return { page: numbers, result: result.map(movementJson) };
  });

  routes.user('GET', '/api/payments/v1/transactions-history/:id', (call: UserCall) => {
    const movement = money.find(call.parameter('id'));
    if (movement?.clientId !== call.client.id) throw new Failure(404);
    return movementDetailsJson(movement);
  });
}

function depositOrder({ body, origin }: Call, system: PaymentSystem, account: TradingAccount): DepositOrder {
  const amount = body.decimal('accountAmount');
  if (amount.lt(system.least) || amount.gt(system.most)) {
    throw Failure.field('accountAmount', 'min_max_restriction', { min: system.least, max: system.most });
  }
  if (!amount.eq(amount.round(2))) throw Failure.field('accountAmount', 'invalid_amount');
  const paid = body.decimal('paymentAmount');
  if (paid.lte(0)) throw Failure.field('paymentAmount', 'invalid_amount');
  const values = body.maybe('pspFields', body.texts) ?? {};
  const missing = system.fields.find(({ key, required }) => required && !values[key]?.trim());
  if (missing) throw Failure.field(missing.key, 'not_null_restriction', { attribute: missing.title });
  return {
    accountNumber: account.number,
    title: system.title,
    amount: paid.toFixed(2),
    currency: body.oneOf('paymentCurrency', system.currencies),
    accountAmount: amount.toFixed(),
    successUrl: webAddress(body, 'successUrl'),
    faultUrl: webAddress(body, 'faultUrl'),
    origin,
  };
}

function allowedAmount(body: Fields, { allowed, reason, least, most }: Limits): Big {
  const amount = body.decimal('amount');
  if (reason === 'account_not_verified' || reason === 'restricted')
    throw Failure.field('fromAccountNumber', 'prohibited_restriction', { attribute: 'amount' });
  if (amount.lte(0) || !amount.eq(amount.round(2))) throw Failure.field('amount', 'invalid_amount');
  if (!allowed || amount.lt(least) || amount.gt(most)) {
    throw Failure.field('amount', 'min_max_restriction', { min: least.toFixed(), max: most.toFixed(2) });
  }
  return amount;
}

function webAddress(body: Fields, name: string): string {
  const address = body.text(name);
  if (!URL.canParse(address) || !/^https?:$/.test(new URL(address).protocol)) throw Failure.field(name, 'invalid_value');
  return address;
}

function timeOf(query: Fields, name: string): number | undefined {
  const text = query.maybe(name, query.text);
  if (text === undefined) return undefined;
  const time = Date.parse(/(Z|[+-]\d\d:\d\d)$/.test(text) ? text : `${text}Z`);
  if (Number.isNaN(time)) throw Failure.field(name, 'invalid_value');
  return time;
}
