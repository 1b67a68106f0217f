import { expect, it } from 'vitest';
import { testAccount } from '../../testing/testAccount';
import { json, testClient } from '../../testing/testClient';
import { requestLimits } from './paymentLimits';

const account = (tradingAccountNumber: string) => testAccount({ tradingAccountNumber });

const wallet = { id: 'w-1', balance: undefined, currency: 'USD' };

it.each([
  [{ kind: 'deposit', from: account('500001') }, 'type=0&fromType=1&fromAccountNumber=500001'],
  [{ kind: 'withdraw', from: account('500001') }, 'type=1&fromType=1&fromAccountNumber=500001'],
  [
    { kind: 'transfer', from: account('500001'), to: account('500003') },
    'type=2&fromType=1&fromAccountNumber=500001&toType=1&toAccountNumber=500003',
  ],
  [{ kind: 'transfer', from: wallet, to: account('500003') }, 'type=2&fromType=2&toType=1&toAccountNumber=500003'],
] as const)('loads the limits from the broker', async (payment, query) => {
  const { client, fetched } = testClient(() => json({ allowed: 'true', minAmount: 'null', maxAmount: '1500,', currency: 'USD' }));
  const limits = await requestLimits(client, payment);
  expect(fetched.mock.calls[0]?.[0].split('?')[1]).toBe(query);
  expect(limits).toMatchObject({ isAllowed: true, min: undefined });
  expect(limits.max?.toFixed()).toBe('1500');
});

it('requests limits only for the given account', async () => {
  const { client, fetched } = testClient(() => json({ allowed: true }));
  await expect(async () => requestLimits(client, { kind: 'withdraw', from: account('MT-7') })).rejects.toThrow('no account number');
  expect(fetched).not.toHaveBeenCalled();
});
