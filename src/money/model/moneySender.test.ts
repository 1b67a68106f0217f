import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MemoryTables } from '../../backend/storage/memoryTables';
import { NamedStores } from '../../backend/storage/namedStores';
import { SubmitCancelled } from '../../core/failures';
import { silentLog as log } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { MoneySender } from './moneySender';
import type { Payment } from './payment';
import { SentPayments } from './sentPayments';

const payment: Payment = {
  type: 'withdraw',
  name: 'Withdrawal of 42 USD to Neteller',
  accountId: '1001',
  accountNumbers: ['500001'],
  path: 'withdrawal',
  body: { amount: '42' },
};
const other: Payment = { ...payment, name: 'Withdrawal of 7 USD to Skrill', body: { amount: '7' } };
const lost = () => new Response('', { status: 504 });

/** A broker that executes each id once, and tabs that share storage. */
function setUp() {
  const carriedOut = new Map<string, unknown>();
  const control = { answer: (): Response | Promise<Response> => json({ transactionId: 'tx-1' }) };
  const tables = new MemoryTables();
  const openTab = (userId = 'lena') => {
    const { client, fetched, connectivity } = testClient((_, { headers, body }) => {
      carriedOut.set(headers.get('Request-ID') ?? '', JSON.parse(String(body)));
      return control.answer();
    });
    const sent = new SentPayments(new NamedStores(tables, log).open('TransactionsPersistent'));
    const tell = vi.fn();
    const onMoved = vi.fn();
    const sender = new MoneySender({ client, sent, userId, tell, onMoved, log });
    const send = (which = payment, signal = new AbortController().signal) => sender.send(which, { read: (data) => data, signal });
    const signOut = async () => {
      client.forgetUser();
      await sender.dispose();
      await new NamedStores(tables, log).clearForSignOut();
    };
    return { sender, send, signOut, tell, onMoved, fetched, connectivity };
  };
  return { openTab, control, amounts: () => [...carriedOut.values()] };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('sends one payment at a time and reports a late response', async () => {
  const { openTab, control, amounts } = setUp();
  const { sender, send, onMoved } = openTab();
  control.answer = lost;
  const first = send();
  await expect(send(other)).rejects.toBeInstanceOf(SubmitCancelled);
  expect(sender.underWay.value).toEqual({ name: payment.name, isLate: false });
  await vi.advanceTimersByTimeAsync(8000);
  expect(sender.underWay.value).toEqual({ name: payment.name, isLate: true });
  control.answer = () => json({ transactionId: 'tx-1' });
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await first).toEqual({ transactionId: 'tx-1' });
  expect(sender.underWay.value).toBeUndefined();
  expect(onMoved).toHaveBeenCalledExactlyOnceWith(payment);
  await send();
  expect(amounts()).toEqual([{ amount: '42' }, { amount: '42' }]);
});

it.each([
  ['accepted', () => json({}), 'accepted'],
  ['refused', () => json({ traceId: '1' }, { status: 400 }), 'refused'],
])('tells a user who has left the form that the payment was %s', async (_, answer, kind) => {
  const { openTab, control } = setUp();
  const { send, tell } = openTab();
  const stay = new AbortController();
  control.answer = () => {
    stay.abort();
    return answer();
  };
  await send(payment, stay.signal).catch((error: unknown) => expect(error).toBeInstanceOf(SubmitCancelled));
  expect(tell).toHaveBeenCalledExactlyOnceWith(payment, expect.objectContaining({ kind }));
});

it('finishes an interrupted payment after a reload without paying twice', async () => {
  const { openTab, control, amounts } = setUp();
  control.answer = () => new Promise(() => undefined);
  void openTab().send();
  await vi.advanceTimersByTimeAsync(3000);
  control.answer = () => json({});
  const { sender, tell, connectivity } = openTab();
  // Without a network nothing is known yet.
  connectivity.isOnline$.next(false);
  const end = sender.resume();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(tell).not.toHaveBeenCalled();
  connectivity.isOnline$.next(true);
  await end;
  expect(tell).toHaveBeenCalledExactlyOnceWith(payment, { kind: 'accepted' });
  expect(amounts()).toEqual([{ amount: '42' }]);
  await openTab().sender.resume();
  expect(amounts()).toHaveLength(1);
});

it.each([
  ['the same user', 'lena', [[payment, { kind: 'accepted' }]]],
  ['another user', 'alex', []],
])('after the end of the session, %s signs in', async (_, userId, told) => {
  const { openTab, control, amounts } = setUp();
  control.answer = lost;
  const { send, signOut, tell } = openTab();
  void send().catch(() => undefined);
  await vi.advanceTimersByTimeAsync(0);
  await signOut();
  control.answer = () => json({});
  await vi.advanceTimersByTimeAsync(20_000);
  const next = openTab(userId);
  await next.sender.resume();
  expect([tell.mock.calls, next.tell.mock.calls]).toEqual([[], told]);
  expect(next.fetched).toHaveBeenCalledTimes(told.length);
  expect(amounts()).toEqual([{ amount: '42' }]);
});

it('does not resend an old payment', async () => {
  const { openTab, control } = setUp();
  control.answer = () => new Promise(() => undefined);
  void openTab().send();
  await vi.advanceTimersByTimeAsync(0);
  vi.setSystemTime(Date.now() + 700_000);
  const { sender, tell, fetched } = openTab();
  await sender.resume();
  expect(fetched).not.toHaveBeenCalled();
  expect(tell).toHaveBeenCalledExactlyOnceWith(payment, { kind: 'unknown' });
});

it('waits for a payment of another tab before sending its own', async () => {
  const { openTab, control, amounts } = setUp();
  control.answer = lost;
  const first = openTab().send();
  await vi.advanceTimersByTimeAsync(0);
  const { sender, send, tell } = openTab();
  await expect(send()).rejects.toBeInstanceOf(SubmitCancelled);
  expect(sender.underWay.value?.name).toBe(payment.name);
  control.answer = () => json({});
  await vi.advanceTimersByTimeAsync(5000);
  await first;
  expect([tell.mock.calls, amounts()]).toEqual([[[payment, { kind: 'acceptedElsewhere' }]], [{ amount: '42' }]]);
  await send();
  expect(amounts()).toHaveLength(2);
});

it('keeps the id when a payment with an unclear outcome is confirmed again', async () => {
  const { openTab, control, amounts } = setUp();
  const { sender, send, tell } = openTab();
  const unreadable = () => {
    throw new Error('No id');
  };
  control.answer = () => json({});
  await expect(sender.send(payment, { read: unreadable, signal: new AbortController().signal })).rejects.toBeInstanceOf(SubmitCancelled);
  await expect(send()).rejects.toBeInstanceOf(SubmitCancelled);
  await vi.advanceTimersByTimeAsync(0);
  expect(tell.mock.calls.map(([, { kind }]) => kind)).toEqual(['unknown', 'accepted']);
  expect(amounts()).toHaveLength(1);
});
