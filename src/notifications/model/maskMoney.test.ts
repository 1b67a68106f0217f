import { expect, it } from 'vitest';
import { maskMoney } from './maskMoney';

it.each([
  ['Withdrawal of 1,200.00 USD, account 500001, was paid.', 'Withdrawal of **** USD, account 500001, was paid.'],
  ['20.00 ¢ has arrived on account 500001.', '**** ¢ has arrived on account 500001.'],
  ['Account 500001: −$1,200.50', 'Account 500001: −$****'],
  ['Account 500001 €200', 'Account 500001 €****'],
  ['USD\u00a01.200,50 e R$ 50', 'USD\u00a0**** e R$ ****'],
  ['您的提款120.00USD已支付，200元', '您的提款****USD已支付，****元'],
  ['Rp1.000.000, RM 50, 50 TL, 20.000đ', 'Rp****, RM ****, **** TL, ****đ'],
  ['وصل ٢٠٠٫٥٠ USD إلى الحساب 500001', 'وصل **** USD إلى الحساب 500001'],
  ['Closed by stop loss: 0.1 EURUSD at 1.0845 on account 500001.', undefined],
  ['EUR/USD 1.0845, 2 XAU/USD, 30 CFD until 10:30 GMT', undefined],
])('%s', (text, masked = text) => {
  expect(maskMoney(text)).toBe(masked);
});
