import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import type { ConversionState } from '../model/conversion';
import { brokenLimit, type DepositFormData, fieldValuesOf, isDepositFormComplete } from './depositForm';
import { readProviderDetails } from './paymentServiceProvider';

const provider = readProviderDetails(
  {
    id: 1,
    title: 'Card',
    sortOrder: 1,
    minAmount: '10',
    maxAmount: '5000',
    accountCurrency: 'USD',
    fields: [
      { key: 'name', title: 'Name', type: 0, required: true },
      {
        key: 'bank',
        title: 'Bank',
        type: 1,
        defaultValue: 'b1',
        values: [
          { key: 'b1', value: 'One' },
          { key: 'b2', value: 'One' },
        ],
      },
    ],
  },
  { currency: 'USD' },
);

const converted = (amount: string, toCurrency = 'EUR'): ConversionState => ({
  status: 'done',
  request: { transactionType: 'deposit', fromCurrency: 'USD', toCurrency, amount: decimal(amount) },
  amount: decimal('92.24'),
  rate: { rate: undefined, toAmount: decimal('92.24'), commission: undefined },
});

const filled: DepositFormData = {
  provider,
  paymentCurrency: { code: 'EUR' },
  amount: '100',
  conversion: converted('100.00'),
  isChangingCurrency: false,
  fieldValues: { name: 'Alex', bank: '' },
  isPriceNew: false,
  isLate: false,
  notice: undefined,
};

it.each<[string, Partial<DepositFormData>, boolean]>([
  ['all there', {}, true],
  ['the least amount', { amount: '10', conversion: converted('10') }, true],
  ['the greatest amount', { amount: '5000', conversion: converted('5000') }, true],
  ['below the least', { amount: '9.99', conversion: converted('9.99') }, false],
  ['above the greatest', { amount: '5000.01', conversion: converted('5000.01') }, false],
  [
    'a fraction of a yen',
    { amount: '100.5', conversion: converted('100.5'), provider: { ...provider, accountCurrency: { code: 'JPY' } } },
    false,
  ],
  ['no amount', { amount: '' }, false],
  ['the answer to another amount', { amount: '1000' }, false],
  ['the answer to another currency', { paymentCurrency: { code: 'GBP' } }, false],
  ['another currency on its way', { isChangingCurrency: true }, false],
  ['no rate', { conversion: { status: 'failed', request: converted('100').request } as ConversionState }, false],
  ['a missing name', { fieldValues: { name: ' ', bank: 'b1' } }, false],
])('%s', (_, change, expected) => expect(isDepositFormComplete({ ...filled, ...change })).toBe(expected));

it.each([
  ['', undefined],
  ['5', 'min 10'],
  ['6000', 'max 5000'],
])('the limits for "%s"', (amount, expected) => {
  const broken = brokenLimit(amount, provider);
  expect(broken && `${broken.kind} ${broken.limit}`).toBe(expected);
});

it('keeps the input while the provider still requires the field', () => {
  expect(fieldValuesOf(provider)).toEqual({ name: '', bank: 'b1' });
  expect(fieldValuesOf(provider, { name: 'Alex', bank: 'b2', city: 'Rome' })).toEqual({ name: 'Alex', bank: 'b2' });
  expect(fieldValuesOf(provider, { bank: 'b3' }).bank).toBe('b1');
});

it('selects nothing if the default is not in the list', () => {
  const fields = provider.fields.map((field) => ({ ...field, defaultValue: '-1' }));
  expect(fieldValuesOf({ fields })).toEqual({ name: '-1', bank: '' });
});
