import { expect, it } from 'vitest';
import { decimal } from '../../core/decimal';
import { testAccount } from '../../testing/testAccount';
import { json, testClient } from '../../testing/testClient';
import { transferRequest } from '../transfers/transferRequest';
import { withdrawalRequest } from '../withdrawals/withdrawalRequest';
import { MoneySender } from './moneySender';
import type { PaymentRequest } from './payment';

const [one, other] = [testAccount(), testAccount({ tradingAccountNumber: '500003' })];
const wallet = { id: 'w-1', balance: undefined, currency: 'USD' };
const amount = decimal('125.50');
const name = 'Payment';

function sending(answer: () => Response) {
  const { client, fetched } = testClient(answer);
  const sender = new MoneySender(client, { isAnswered: true, ask: async () => undefined, bool: () => true });
  return {
    send: <Answer>(request: PaymentRequest<Answer>) => sender.send({ id: 'id-1', isRepeated: false, giveUpAfter: 60_000, ...request }),
    fetched,
  };
}

it('names source and receiver as the broker expects them, the amount as an exact text', async () => {
  const { send, fetched } = sending(() => json({ transactionId: 102, transactionOutId: 'tx-103', transactionInId: null }));
  expect(await send(withdrawalRequest({ name, from: one, destinationKey: 'bank', amount }))).toBe('102');
  expect(await send(transferRequest({ name, from: one, to: other, amount }))).toEqual({ outId: 'tx-103', inId: undefined });
  await send(transferRequest({ name, from: wallet, to: other, amount }));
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
  const { send } = sending(() => json({ status: 400, message: 'Bad request', errors }, { status: 400 }));
  const failure = await send(transferRequest({ name, from: one, to: other, amount })).catch((error: unknown) => error);
  expect(failure).toMatchObject({ name: 'TransferFailure', l10n: { l10NKey: 'validation_error_min_max_restriction', args: ['10', '50'] } });
});
