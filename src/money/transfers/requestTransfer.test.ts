import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import { testAccount } from '../../testing/testAccount';
import { json, testClient } from '../../testing/testClient';
import { testSender } from '../../testing/testSender';
import { MovementRefusedException } from '../model/refusedPayment';
import { requestWithdrawal } from '../withdrawals/requestWithdrawal';
import { requestTransfer } from './requestTransfer';

const [one, other] = [testAccount(), testAccount({ tradingAccountNumber: '500003' })];
const wallet = { id: 'w-1', balance: undefined, currency: 'USD' };
const amount = decimal('125.50');
const name = 'Payment';
const { signal } = new AbortController();

function sending(answer: () => Response) {
  const { client, fetched } = testClient(answer);
  return { sender: testSender(client), fetched };
}

it('names source and receiver as the broker expects them, the amount as an exact text', async () => {
  const { sender, fetched } = sending(() => json({ transactionId: 102, transactionOutId: 'tx-103', transactionInId: null }));
  expect(await requestWithdrawal(sender, { name, from: one, destinationKey: 'bank', amount }, signal)).toBe('102');
  expect(await requestTransfer(sender, { name, from: one, to: other, amount }, signal)).toEqual({ outId: 'tx-103', inId: undefined });
  await requestTransfer(sender, { name, from: wallet, to: other, amount }, signal);
  expect(fetched.mock.calls.map(([, { body }]) => JSON.parse(String(body)))).toEqual([
    { fromType: 1, fromAccountNumber: 500001, destinationType: 'bank', amount: '125.5' },
    { fromType: 1, fromAccountNumber: 500001, toType: 1, toAccountNumber: 500003, amount: '125.5' },
    { fromType: 2, toType: 1, toAccountNumber: 500003, amount: '125.5' },
  ]);
});

it('shows the first field error of a rejection', async () => {
  const refused = { message: 'Must be between 10 and 50.', code: 'min_max_restriction', parameters: { min: '10', max: '50' } };
  const messageLocalization = { key: 'validation_error_min_max_restriction' };
  const errors = { amount: { ...refused, messageLocalization } };
  const { sender } = sending(() => json({ status: 400, message: 'Bad request', errors }, { status: 400 }));
  const failure = await requestTransfer(sender, { name, from: one, to: other, amount }, signal).catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(MovementRefusedException);
  expect(failure).toMatchObject({ l10n: { l10NKey: 'validation_error_min_max_restriction', args: ['10', '50'] } });
});
