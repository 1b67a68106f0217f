import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import type { User } from '../../session/model/user';
import { silentLog as log } from '../../testing/silentLog';
import { testAccount } from '../../testing/testAccount';
import { json, testClient } from '../../testing/testClient';
import { PaymentSystems } from './paymentSystems';
import { PaymentSystemsHolder } from './paymentSystemsHolder';

const provider = { id: 1, title: 'Card', sortOrder: 1, minAmount: '10', maxAmount: '5000' };

it.each([
  ['an account that works', {}, 'deposit_last_liveness_failed_message'],
  ['an account that takes no money', { readOnly: true }, undefined],
])('reports a failed check only for %s', async (_, flags, text) => {
  const { client } = testClient((url) =>
    url.includes('validate-transaction')
      ? json({ allowed: false, reason: 'restricted' })
      : url.includes('psps?') && text
        ? json({}, { status: 403 })
        : json(url.includes('psps?') ? [provider] : provider),
  );
  const users = { user: new BehaviorSubject<User | undefined>(undefined), refresh: () => new Promise<User>(() => undefined) };
  const holder = new PaymentSystemsHolder({
    account: testAccount(flags),
    systems: new PaymentSystems({ client, users, language: () => 'en' }),
    memory: { depositCategoryId: undefined },
    client,
    kyc: { depositNotice: async () => undefined },
    users,
    configuration: { list: () => [] },
    log,
  });
  await vi.waitFor(() => expect(holder.state.data).toBeDefined());
  expect(holder.state.data?.notice?.text).toBe(text);
  holder.dispose();
});
