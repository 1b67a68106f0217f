import Big from 'big.js';
import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import { exchange, unitsPerUsd } from '../market/exchange';
import type { World } from '../world';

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
      toAmount: exchange(market, amount, from, to, isWithdrawal ? Big.roundDown : Big.roundHalfUp).toFixed(),
      commission: '0',
    };
  });
}
