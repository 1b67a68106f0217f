import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { CallFailure } from '../../backend/http/callFailure';
import { NetworkUnavailableFailure, ResponseTransformException } from '../../backend/http/failures';
import type { ApiRequest } from '../../backend/http/request';
import { decimal } from '../../core/decimal';
import { readUser, type User } from '../../session/model/user';
import { silentLog as log } from '../../testing/silentLog';
import { accountJson } from '../../testing/testAccount';
import type { TradingAccount } from '../model/account';
import type { AccountServerType } from '../model/accountTypeOptions';
import { TradingAccountCreationService } from '../model/tradingAccountCreationService';
import { NewAccountHolder } from './newAccountHolder';

const user = readUser({ id: 'u', countryId: 826, countryCode: 'GB', isSigned: true });
const terms = { isDefault: false, minSpread: '0.1', minTradeSize: '0.01', maxTradeSize: 50, minDeposit: '5' };
const ecn = {
  id: 0,
  ...terms,
  defaultLeverage: 100,
  allowedLeverages: [50, 100],
  defaultDeposit: 10_000,
  allowedBalances: [1000, '10000'],
};
const mini = { tradingAccountType: 2, ...terms, defaultLeverage: 500, allowedLeverages: [50, 200], allowedBalances: ['2000.50'] };
const unknown = { ...ecn, id: 17 };

const account = accountJson({ id: '9', tradingAccountType: 2 });

type Answer = (request: ApiRequest) => unknown;

async function open(serverType: AccountServerType, answer: Answer = () => undefined, listed: readonly unknown[] = []) {
  const opened = { ...account, serverType: serverType === 'demo' ? 0 : 1 };
  const posts: unknown[] = [];
  const send = async <T>(request: ApiRequest, read: (json: unknown) => T): Promise<T> => {
    const given = await answer(request);
    if (given !== undefined) return read(given);
    if (request.path.endsWith('limits')) return read({ minAmount: request.query?.tradingAccountType === 2 ? '25' : null });
    if (request.path === 'items') return read(listed);
    if (request.method !== 'POST') return read({ items: [ecn, mini, unknown] });
    posts.push(request.body);
    return read(opened);
  };
  const list = new BehaviorSubject<readonly TradingAccount[]>([]);
  const accounts = { accounts: list, add: vi.fn(), select: vi.fn(), refresh: async () => undefined };
  const users = { user: new BehaviorSubject<User | undefined>(user), refresh: async () => user };
  const creation = new TradingAccountCreationService({ client: { send }, analytics: { logEvent: () => undefined }, log });
  const [onCreated, onCreatedLate] = [vi.fn(), vi.fn()];
  const holder = new NewAccountHolder({ serverType, creation, accounts, users, onCreated, onCreatedLate, log });
  await vi.waitFor(() => expect(holder.state.isLoading).toBe(false));
  const shown = () =>
    holder.state.data?.models.map(({ tradingAccountTypeData: { type, minDeposit }, balance, leverage }) => [
      type,
      balance?.toFixed(),
      leverage,
      minDeposit?.toFixed(),
    ]);
  return { holder, posts, accounts, onCreated, onCreatedLate, shown };
}

it('starts with valid defaults, and opens exactly the shown account', async () => {
  const { holder, posts, accounts, onCreated, shown } = await open('demo');
  expect(shown()).toEqual([
    ['ecn', '10000', 100, '5'],
    ['mini', '2000', 50, '5'],
  ]);
  await holder.add({ type: 'LeverageSelectedAccountEvent', accountType: 'ecn', leverage: 50 });
  await holder.add({ type: 'BalanceSelectedAccountEvent', accountType: 'ecn', balance: decimal(1000) });
  await holder.add({ type: 'CreatePushedAccountEvent', accountType: 'ecn' });
  await holder.add({ type: 'CreatePushedAccountEvent', accountType: 'ecn' });
  expect(posts).toEqual([{ tradingAccountType: 0, leverage: 50, balance: 1000 }]);
  expect([accounts.add.mock.calls.length, accounts.select.mock.calls]).toEqual([1, [['9']]]);
  expect(onCreated.mock.lastCall?.[0]).toMatchObject({ id: '9', isDemo: true });
});

it('leaves the selected account alone when the response comes after the user has left the page', async () => {
  const { holder, accounts, onCreated, onCreatedLate } = await open('demo');
  const creation = holder.add({ type: 'CreatePushedAccountEvent', accountType: 'ecn' });
  holder.dispose();
  await creation;
  expect(accounts.add).toHaveBeenCalledOnce();
  expect([accounts.select, onCreated, onCreatedLate].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 1]);
});

it('shows the minimum first deposit of the user’s country for live accounts', async () => {
  expect((await open('live')).shown()).toEqual([
    ['ecn', '10000', 100, '5'],
    ['mini', '2000', 50, '25'],
  ]);
});

it('opens one account for several taps, and allows a retry after a failure', async () => {
  let refused = false;
  let refuse = (): void => undefined;
  const { holder, posts, onCreated } = await open('live', ({ method }) =>
    method === 'POST' && !refused
      ? new Promise((_, reject) => {
          refuse = () => reject(new Error('Refused'));
        })
      : undefined,
  );
  const first = holder.add({ type: 'CreatePushedAccountEvent', accountType: 'ecn' });
  await holder.add({ type: 'CreatePushedAccountEvent', accountType: 'ecn' });
  await holder.add({ type: 'LeverageSelectedAccountEvent', accountType: 'ecn', leverage: 50 });
  expect(holder.state.data?.opening).toBe('ecn');
  refused = true;
  refuse();
  await first;
  expect(holder.state.error).toBeDefined();
  expect(holder.state.data?.opening).toBeUndefined();
  await holder.add({ type: 'CreatePushedAccountEvent', accountType: 'ecn' });
  expect(posts).toEqual([{ tradingAccountType: 0, leverage: 100 }]);
  expect(onCreated).toHaveBeenCalledTimes(1);
});

it.each([
  ['lost', new NetworkUnavailableFailure(new CallFailure('network'))],
  ['unreadable', new ResponseTransformException({ status: 200 })],
])('finds the opened account when the response was %s', async (_, failure) => {
  const lose: Answer = ({ method }) => (method === 'POST' ? Promise.reject(failure) : undefined);
  const { holder, onCreated } = await open('live', lose, [account]);
  await holder.add({ type: 'CreatePushedAccountEvent', accountType: 'ecn' });
  expect(onCreated).not.toHaveBeenCalled();
  expect(holder.state.error).toBeDefined();
  const again = await open('live', lose, [account]);
  await again.holder.add({ type: 'CreatePushedAccountEvent', accountType: 'mini' });
  expect(again.onCreated.mock.lastCall?.[0]).toMatchObject({ id: '9' });
});
