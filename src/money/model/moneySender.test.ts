import { expect, it, vi } from 'vitest';
import type { TradingAccount } from '../../accounts/model/account';
import { CallFailure } from '../../backend/http/chain';
import { HttpsException, NetworkUnavailableFailure, ResponseTransformException } from '../../backend/http/failures';
import { delay } from '../../core/async/delay';
import { silentLog } from '../../testing/silentLog';
import { MoneySender } from './moneySender';
import { readTransaction, type TransactionRecord } from './transaction';

const account = { number: '500001' } as TradingAccount;
const record = (id: string, amount = '100', status = 2): TransactionRecord =>
  readTransaction({ id, amount, date: '2026-03-02T09:30:00Z', type: 0, status });

function sending(histories: readonly (readonly TransactionRecord[] | Error)[]) {
  let looks = 0;
  const newest = vi.fn(async () => {
    const history = histories[Math.min(looks++, histories.length - 1)] ?? [];
    if (history instanceof Error) throw history;
    return history;
  });
  const transactions = { newest, moved: vi.fn() };
  const sender = new MoneySender({ transactions, log: silentLog, wait: () => delay(0) });
  const send = (answer: () => Promise<string>) =>
    sender.send({ account, type: 'deposit', send: answer, isIt: ({ amount }) => amount?.eq(100) ?? false });
  return { sender, send, transactions };
}

const fail = (error: Error) => () => Promise.reject<string>(error);
const cut = () => new NetworkUnavailableFailure(new CallFailure('network'));
const old = record('old');

it.each([
  ['cut', cut()],
  ['too late', new HttpsException({ cause: new CallFailure('timeout') })],
  ['unreadable', new ResponseTransformException({ status: 200 })],
  ['a fault of the broker', new HttpsException({ status: 500 })],
])('finds its movement in the history when the answer is %s, and never an equal one of before', async (_, error) => {
  const { send, transactions } = sending([[old], [record('other', '50'), record('new'), old]]);
  const answer = vi.fn(fail(error));
  expect((await send(answer))?.found?.id).toBe('new');
  expect(answer).toHaveBeenCalledOnce();
  expect(transactions.moved).toHaveBeenCalledWith('500001');
});

it('waits for a movement that is late, and for a broker that is away', async () => {
  const { send, sender } = sending([[old], new Error('away'), [old], [old], [record('new'), old]]);
  const states: string[] = [];
  sender.state.subscribe((state) => states.push(state));
  expect((await send(fail(cut())))?.found?.id).toBe('new');
  expect(states).toEqual(['free', 'sending', 'unsure', 'free']);
});

it('finds its movement while the answer never comes, but waits for the way to pay', async () => {
  const never = () => new Promise<string>(() => undefined);
  expect((await sending([[old], [old], [record('new'), old]]).send(never))?.found?.id).toBe('new');
  const late = () => delay(20).then(() => 'the way to pay');
  expect((await sending([[old], [record('new', '100', 0), old]]).send(late))?.answer).toBe('the way to pay');
});

it.each([
  ['says that nothing was done when nothing shows up', cut(), 'NotCarriedOutFailure'],
  ['says so, too, when only a gateway has answered', new HttpsException({ status: 504 }), 'NotCarriedOutFailure'],
  ["passes the broker's own failure on", new HttpsException({ status: 500 }), 'HttpsException'],
  ['looks nowhere after a refusal', new HttpsException({ status: 400 }), 'HttpsException'],
  ['looks nowhere when nothing left the device', new NetworkUnavailableFailure(), 'NetworkUnavailableFailure'],
])('%s', async (name, error, failure) => {
  const { send, transactions } = sending([[old]]);
  await expect(send(fail(error))).rejects.toMatchObject({ name: failure });
  if (name.startsWith('looks nowhere')) expect(transactions.newest).toHaveBeenCalledOnce();
});

it('sends one at a time', async () => {
  const { send } = sending([[]]);
  const second = vi.fn(async () => 'second');
  const results = await Promise.all([send(async () => 'first'), send(second)]);
  expect(results).toEqual([{ answer: 'first' }, undefined]);
  expect(second).not.toHaveBeenCalled();
});
