import { expect, it, vi } from 'vitest';
import type { ApiRequest } from '../../backend/http/request';
import { readUser, type User } from '../../session/model/user';
import { memoryStore } from '../../testing/memoryStore';
import { silentLog } from '../../testing/silentLog';
import { accountJson, testAccount } from '../../testing/testAccount';
import type { TradingAccount } from './account';
import { openDefaultAccounts } from './openDefaultAccounts';

const jsonOf = (kind: 'demo' | 'live') => accountJson(kind === 'demo' ? { id: '2101', serverType: 0 } : { id: '1101' });
const demo = testAccount(jsonOf('demo'));
const live = testAccount(jsonOf('live'));

const user = readUser({ id: 'u', countryId: 826, countryCode: 'GB', defaultReferralCode: ' R7 ', isSigned: false });

const terms = { minSpread: '0.1', minTradeSize: '0.01', maxTradeSize: '50' };
const offers = {
  items: [
    { id: 3, isDefault: false, defaultLeverage: 50, allowedBalances: ['1000'], ...terms },
    { id: 0, isDefault: true, defaultLeverage: 100, allowedBalances: ['5000.50', '10000'], ...terms },
  ],
};

function setUp(refused?: 'demo' | 'live') {
  const posts: ApiRequest[] = [];
  const asked: unknown[] = [];
  const send = async <T>({ path, method, ...request }: ApiRequest, read: (json: unknown) => T): Promise<T> => {
    const kind = path.endsWith('demo') ? 'demo' : 'live';
    if (method !== 'POST') {
      asked.push(request.query?.defaultReferralCode);
      return read(offers);
    }
    posts.push({ path, method, ...request });
    if (kind === refused) throw new Error('Refused');
    return read(jsonOf(kind));
  };
  const logEvent = vi.fn();
  const store = memoryStore();
  const openMissing = (known: readonly TradingAccount[], client: User): Promise<boolean> =>
    openDefaultAccounts({ client: { send }, analytics: { logEvent }, store, log: silentLog }, known, client);
  return { openMissing, posts, asked, logEvent };
}

it('opens a demo and a live account with the default offers, and returns their number', async () => {
  const { openMissing, posts, asked, logEvent } = setUp();
  expect(await openMissing([], user)).toBe(true);
  expect(posts.map(({ path, body }) => [path, body])).toEqual([
    ['items/demo', { tradingAccountType: 0, leverage: 100, balance: 5000 }],
    ['items/live', { tradingAccountType: 0, leverage: 100, referralCode: 'R7' }],
  ]);
  expect(asked).toEqual([undefined, 'R7']);
  expect(logEvent.mock.calls).toEqual([
    ['demo_acc_created', { accountNumber: '2101', userId: 'u' }],
    ['real_acc_created', { accountNumber: '1101', userId: 'u', is_first_live_acct: 'true' }],
  ]);
});

it.each([
  ['nothing is missing', [demo, live], user, undefined, [], false],
  ['only a live one is missing', [demo], user, undefined, ['items/live'], true],
  ['the country is unknown', [], { ...user, countryCode: undefined }, undefined, [], false],
  ['one kind is refused', [], user, 'live', ['items/demo', 'items/live'], true],
  ['the only one is refused', [demo], user, 'live', ['items/live'], false],
] as const)('when %s, opens the remaining ones', async (_, known, client, refused, paths, isOpened) => {
  const { openMissing, posts } = setUp(refused);
  expect(await openMissing(known, client)).toBe(isOpened);
  expect(posts.map(({ path }) => path)).toEqual(paths);
});

it('opens each kind once per user, whatever the list says later', async () => {
  const { openMissing, posts } = setUp();
  await openMissing([], user);
  expect(await openMissing([], user)).toBe(true);
  expect(posts).toHaveLength(2);
  await openMissing([demo], { ...user, id: 'another' });
  expect(posts).toHaveLength(3);
});
