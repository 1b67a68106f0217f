import { expect, it } from 'vitest';
import { destinationLines } from './destinationLines';
import { readWithdrawalDestination } from './withdrawalDestination';

const parameter = (key: string, value: unknown) => ({ title: `The ${key}`, titleLocalization: { key: `withdrawal_${key}` }, value });
const account = 'bank_bank_account_number_or_international_bank_account';

it.each([
  [
    'bank',
    [parameter('beneficiary_bank', 'First Bank'), parameter(account, 'GB33BUKB20201555555555')],
    ['First Bank', 'GB33 **** **** 5555'],
  ],
  ['bank', [parameter(account, '123456789')], ['1234 **** **** 6789']],
  ['bank', [parameter('beneficiary_bank', 'null'), parameter(account, 12345678)], ['12345678']],
  ['Skrill', [null, parameter('skrill_your_email', 'alex@example.com')], ['The skrill_your_email', 'alex@example.com']],
  ['neteller', undefined, []],
  ['pigeon', [parameter('email', 'alex@example.com')], []],
])('describes a destination of the kind %s', (key, parameters, lines) => {
  const destination = readWithdrawalDestination({ key, currency: 'usd', parameters });
  expect(destinationLines(destination, ({ defaultValue }) => defaultValue)).toEqual(lines);
});
