import { expect, it } from 'vitest';
import { readProviderDetails } from './paymentServiceProvider';

const account = { currency: 'EUR' };
const provider = { id: 1, sortOrder: 1, title: 'Card', minAmount: '10,', maxAmount: '5000' };

it('reads the fields of a payment system; unknown kinds become text fields', () => {
  const types = [0, 1, 2, 'country', 'date', 7, true];
  const { fields, staticView, category } = readProviderDetails(
    {
      ...provider,
      fields: types.map((type) => ({ key: 'a', title: 'A', type })),
    },
    account,
  );
  expect(fields.map(({ type }) => type)).toEqual(['text', 'dropDownList', 'country', 'country', 'text', 'text', 'text']);
  expect(fields[0]).toMatchObject({ required: false, defaultValue: '', values: [] });
  expect([staticView, category.sortOrder]).toEqual([undefined, 999]);
});

it('rounds limits into the converted range and to the allowed decimals', () => {
  const { minAmount, maxAmount } = readProviderDetails({ ...provider, minAmount: '4.6729', maxAmount: '1168.2243' }, account);
  expect([minAmount.toFixed(), maxAmount.toFixed()]).toEqual(['4.68', '1168.22']);
});

it('skips invalid currencies, falls back to that of the account, and offers no amount without limits', () => {
  const details = readProviderDetails({ ...provider, paymentCurrencies: ['usd', '', 'eur'] }, account);
  expect(details.paymentCurrencies).toEqual([{ code: 'USD', symbol: '$' }, { code: 'EUR' }]);
  expect(details.accountCurrency).toEqual({ code: 'EUR' });
  expect(() => readProviderDetails({ ...provider, maxAmount: null }, account)).toThrow();
});
