import Big from 'big.js';
import { isUsable } from '../clients/money';
import type { DepositOrder } from '../clients/state';
import { Failure } from '../http/failure';
import type { Fields } from '../http/fields';
import type { Call, Routes } from '../http/routes';
import type { TradingAccount } from '../market/accounts';
import { exchange } from '../market/exchange';
import { currencyDigits } from '../market/rates';
import type { World } from '../world';
import { accountTypes, firstDeposit } from './accountTypes';
import { accountOf } from './paymentFields';
import { depositLimits, type PaymentSystem, paymentFormJson, paymentSystemJson, paymentSystems } from './paymentSystems';

/** Tolerated change of the exchange rate since the client converted the amount. */
const drift = 0.05;

export function depositRoutes(routes: Routes, { inspections, market, money, paymentService }: World): void {
  routes.user('GET', '/api/payments/v1/deposit/psps', ({ client, language, query }) => {
    const account = accountOf(market, client, query, 'tradingAccountNumber');
    return account.live ? paymentSystems.map((system) => paymentSystemJson(system, account.currency, language)) : [];
  });

  routes.user('GET', '/api/payments/v1/deposit/psps/:id', (call) => {
    const system = paymentSystems.find(({ id }) => String(id) === call.parameter('id'));
    const account = accountOf(market, call.client, call.query, 'tradingAccountNumber');
    if (!system || !account.live) throw new Failure(404);
    return paymentFormJson(
      system,
      call.client,
      account.currency,
      call.language,
      call.query.maybe('currency', (name) => call.query.oneOf(name, system.currencies)),
    );
  });

  routes.user('GET', '/api/payments/v1/deposit-reference/first-deposit-limits', ({ query }) => {
    if (!accountTypes[query.integer('tradingAccountType')]) {
      throw Failure.field('tradingAccountType', 'trading_account_type_unavailable');
    }
    return { minAmount: firstDeposit, maxAmount: null };
  });

  routes.user('POST', '/api/payments/v2/deposit', (call) => {
    const { body, client, origin } = call;
    const system = paymentSystems.find(({ id }) => id === body.integer('pspId'));
    if (!system) throw Failure.field('pspId', 'invalid_value');
    const account = accountOf(market, client, body, 'tradingAccountNumber');
    if (!isUsable(account)) throw Failure.field('tradingAccountNumber', 'prohibited_restriction', { attribute: 'tradingAccountNumber' });
    const order = depositOrder(call, system, account);
    const worth = exchange(market, new Big(order.accountAmount), account.currency, order.currency);
    const leeway = order.currency === account.currency ? 0 : worth.times(drift);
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
    // Proxies lead to the app's port only.
    const isOutside = system.isOutside && call.request.headers['x-forwarded-host'] === undefined;
    const url = isOutside ? `${paymentService.originFor(call.request)}/outside/pay/${id}` : `${origin}/pay/${id}`;
    return { kycStatus: 0, transactionId: id, url };
  });
}

function depositOrder({ body, origin }: Call, system: PaymentSystem, account: TradingAccount): DepositOrder {
  const amount = body.decimal('accountAmount');
  const { minAmount: min, maxAmount: max } = depositLimits(system, account.currency);
  if (amount.lt(min) || amount.gt(max)) {
    throw Failure.field('accountAmount', 'min_max_restriction', { min, max });
  }
  if (!amount.eq(amount.round(Math.max(2, currencyDigits(account.currency))))) throw Failure.field('accountAmount', 'invalid_amount');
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

function webAddress(body: Fields, name: string): string {
  const address = body.text(name);
  if (!URL.canParse(address) || !/^https?:$/.test(new URL(address).protocol)) throw Failure.field(name, 'invalid_value');
  return address;
}
