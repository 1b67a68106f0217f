import Big from 'big.js';
import type { Routes } from '../http/routes';
import { exchange } from '../market/exchange';
import { currencies } from '../market/rates';
import type { World } from '../world';

export function currencyRateRoutes(routes: Routes, { market }: World): void {
  routes.user('GET', '/api/payments/v1/currency-rate', ({ query }) => {
    const isWithdrawal = query.oneOf('transactionType', [0, 1]) === 1;
    const [from, to] = [query.oneOf('fromCurrency', currencies), query.oneOf('toCurrency', currencies)];
    const amount = query.decimal('amount');
    const { times, by } = market.rate(from, to);
    return {
      fromCurrency: from,
      toCurrency: to,
      rate: times.div(by).toPrecision(6),
      fromAmount: amount.toFixed(),
      toAmount: exchange(market, amount, from, to, isWithdrawal ? Big.roundDown : Big.roundHalfUp).toFixed(),
      commission: '0',
    };
  });
}
