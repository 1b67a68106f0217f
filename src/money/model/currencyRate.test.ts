import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import { requestCurrencyRate } from './currencyRate';

it.each([
  ['EUR', '90.65'],
  ['JPY', '91'],
  ['KWD', '90.654'],
])('rounds what the broker has converted to the decimals of %s', async (toCurrency, amount) => {
  const client = { send: async <Result>(_request: unknown, read: (json: unknown) => Result) => read({ toAmount: '90.654321' }) };
  const { toAmount } = await requestCurrencyRate(client, {
    transactionType: 'deposit',
    fromCurrency: 'USD',
    toCurrency,
    amount: decimal(100),
  });
  expect(toAmount?.toString()).toBe(amount);
});
