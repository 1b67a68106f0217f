import { BehaviorSubject, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import type { AccountFigures } from '../../accounts/model/account';
import { MemoryTables } from '../../backend/storage/memoryTables';
import { NamedStores } from '../../backend/storage/namedStores';
import { decimal } from '../../core/decimal';
import { silentLog as log } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { TransactionsService } from './transactionsService';
import { TransactionsStore } from './transactionsStore';

const account = { id: '1001', number: '500001', isDemo: false };

const line = (id: number) => ({
  id: `tx-${id}`,
  amount: '92.24,',
  date: `2026-03-02T09:30:${String(id).padStart(2, '0')}`,
  currency: 'eur',
  type: 0,
  typeName: 'Deposit',
  typeNameLocalization: { key: 'transaction_type_name_deposit' },
  statusName: 'Paid',
  status: 3,
  accountCurrency: 'USD',
  usdAmount: 'null',
  subType: '3',
  fromText: 'Visa',
  to: 500001,
});

function setUp(count = 25) {
  const broker = { count, isDown: false };
  const { client, fetched } = testClient((url) => {
    if (broker.isDown) return new Response('', { status: 500 });
    const pageNumber = Number(new URL(url, 'http://broker').searchParams.get('pageNum'));
    const all = Array.from({ length: broker.count }, (_, i) => line(broker.count - i));
    return json({ page: { pageNumber, pageSize: 10, total: all.length }, result: all.slice((pageNumber - 1) * 10, pageNumber * 10) });
  });
  const tables = new MemoryTables();
  const figures = new BehaviorSubject<AccountFigures | undefined>(undefined);
  const wakeUps = new Subject<void>();
  const start = () => {
    const store = new TransactionsStore(new NamedStores(tables, log).open('TransactionsPersistent'), log);
    return new TransactionsService({ client, store, accounts: { figures: () => figures, refresh: async () => undefined }, wakeUps, log });
  };
  const asked = () => fetched.mock.calls.map(([url]) => url.replace('/api/payments/v1/', ''));
  const balance = (amount: string) => figures.next({ balance: decimal(amount) } as AccountFigures);
  return { broker, start, asked, balance, wakeUps };
}

it('requests only what the list needs', async () => {
  const { start, asked } = setUp();
  const service = start();
  await service.list(account, 'all').refresh();
  await service.list(account, 'withdraw', new Date(2024, 1, 29, 12)).refresh();
  await service.list({ ...account, isDemo: true, number: '7' }, 'all').refresh();
  const [since, till] = [new Date(2024, 1, 1), new Date(2024, 2, 1, 0, 0, 0, -1)].map((date) => encodeURIComponent(date.toISOString()));
  expect(asked()).toEqual([
    'transactions-history?pageNum=1&pageSize=10&tradingAccountNumber=500001',
    `transactions-history?since=${since}&till=${till?.replace('Z', '999Z')}&pageNum=1&pageSize=10&tradingAccountNumber=500001&type=1`,
  ]);
});

it('shows the cached list at once, and then the new entries', async () => {
  const { broker, start } = setUp();
  const first = start().list(account, 'all');
  await first.refresh();
  first.setVisibleRows(0, 24);
  await vi.waitFor(() => expect(first.states.value.data?.older).toBe(0));
  broker.isDown = true;
  const later = start().list(account, 'all');
  await expect(later.refresh()).rejects.toThrow();
  expect(later.states.value.data).toEqual(first.states.value.data);
  // Other types were never loaded: they start with the same cache.
  const [deposits, transfers] = (['deposit', 'transfer'] as const).map((type) => start().list(account, type));
  await expect(deposits?.refresh()).rejects.toThrow();
  expect(deposits?.states.value.data?.transactions).toEqual(first.states.value.data?.transactions);
  await expect(transfers?.refresh()).rejects.toThrow();
  expect(transfers?.states.value.status).toBe('error');

  broker.isDown = false;
  broker.count = 26;
  await later.refresh();
  expect(later.states.value.data?.transactions.map(({ id }) => id)).toEqual(Array.from({ length: 26 }, (_, i) => `tx-${26 - i}`));
  expect(later.states.value.data?.transactions[0]).toMatchObject({
    date: new Date('2026-03-02T09:30:26Z'),
    amount: decimal('92.24'),
    currency: { code: 'EUR' },
    type: 'deposit',
    typeName: { l10NKey: 'transaction_type_name_deposit', defaultValue: 'Deposit' },
    status: 'undefined',
    to: '500001',
    ...{ statusName: undefined, usdAmount: undefined, subType: undefined },
  });
});

it('refreshes the visible list when the balance really changes and when the phone wakes up', async () => {
  const { start, asked, balance, wakeUps } = setUp();
  const service = start();
  await service.list(account, 'all').refresh();
  await service.list(account, 'deposit').refresh();
  const screen = service.list(account, 'deposit').states.subscribe();
  for (const amount of ['100', '100.00', '90']) balance(amount);
  await vi.waitFor(() => expect(asked()).toHaveLength(3));
  wakeUps.next();
  await vi.waitFor(() => expect(asked()).toHaveLength(4));
  for (const call of asked().slice(2)) expect(call).toContain('&type=0');
  screen.unsubscribe();
});
