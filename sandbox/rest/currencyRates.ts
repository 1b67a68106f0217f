import Big from 'big.js';
import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import type { Market } from '../market/market';
import type { World } from '../world';

const fixedRates = new Map(Object.entries({ MYR: '4.40', THB: '35.0', VND: '25000', IDR: '16000', KRW: '1350', BRL: '5.00', TRY: '34.0' }));
const quoted = ['EUR', 'GBP', 'AUD', 'NZD', 'JPY', 'CHF', 'CAD', 'SGD', 'MXN', 'ZAR'];
/** Currencies without decimals. */
const whole = ['JPY', 'KRW', 'VND', 'IDR'];

/** Undefined for an unknown currency. */
export function unitsPerUsd(market: Market, currency: string): Big | undefined {
  const fixed = fixedRates.get(currency);
  if (fixed) return new Big(fixed);
  if (currency === 'USD') return new Big(1);
  if (!quoted.includes(currency)) return undefined;
  const { times, by } = market.usdRate(currency);
  return by.div(times);
}

export function currencyRateRoutes(routes: Routes, { market }: World): void {
  routes.user('GET', '/api/payments/v1/currency-rate', ({ query }) => {
    const isWithdrawal = query.oneOf('transactionType', [0, 1]) === 1;
    const [from, to] = [query.text('fromCurrency'), query.text('toCurrency')];
    const amount = query.decimal('amount');
    const [perFrom, perTo] = [unitsPerUsd(market, from), unitsPerUsd(market, to)];
    if (!perFrom) throw Failure.field('fromCurrency', 'invalid_value');
    if (!perTo) throw Failure.field('toCurrency', 'invalid_value');
    const rate = perTo.div(perFrom);
    return {
      fromCurrency: from,
      toCurrency: to,
      rate: rate.toPrecision(6),
      fromAmount: amount.toFixed(),
      // Withdrawals are paid in whole cents and rounded down, so that the payout never exceeds the debit.
      toAmount: amount.times(rate).toFixed(whole.includes(to) ? 0 : 2, isWithdrawal ? Big.roundDown : Big.roundHalfUp),
      commission: '0',
    };
  });
}
