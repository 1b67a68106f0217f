import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { decimal } from '../../core/decimal';
import { silentLog } from '../../testing/silentLog';
import { accountJson, testAccount } from '../../testing/testAccount';
import type { AccountEvent, AccountFigures } from './account';
import { AccountsService } from './accountsService';

const json = (id: string, serverType: 0 | 1, more?: object) => accountJson({ id, serverType, balance: '100', ...more });

const figures: AccountFigures = {
  leverage: 100,
  balance: decimal(7000),
  equity: decimal(7000),
  volume: decimal(0),
  margin: decimal(0),
  marginFree: decimal(7000),
  level: decimal(0),
  marginType: 'percent',
  levelType: 'ok',
};

function setUp(list: readonly unknown[], stored?: string) {
  const written: (string | undefined)[] = [];
  const store = {
    read: async () => stored,
    write: async (_: string, id: string) => void written.push(id),
    remove: async () => void written.push(undefined),
  };
  const answer = { isSent: Promise.resolve() };
  const send = async <T>(_: unknown, read: (json: unknown) => T): Promise<T> => {
    await answer.isSent;
    return read(list);
  };
  const service = new AccountsService({ send }, store, silentLog);
  const events = new Subject<AccountEvent>();
  service.follow(events);
  return { service, events, written, answer };
}

const demo = json('1', 0);
const live = json('2', 1);
const other = json('3', 1);

it.each([
  ['the one that was selected before', [demo, live, other], '3', '3', []],
  ['the first live one when that is gone', [demo, live, other], '9', '2', ['2']],
  ['the first one when none is live', [demo], undefined, '1', ['1']],
  ['none without accounts', [], '1', undefined, [undefined]],
])('selects %s', async (_, list, stored, wanted, written) => {
  const { service, written: kept } = setUp(list, stored);
  await service.refresh();
  expect(service.active.value?.id).toBe(wanted);
  expect(kept).toEqual(written);
});

it('applies restrictions from the trading server to the account they name', async () => {
  const { service, events } = setUp([live, other]);
  await service.refresh();
  events.next({ accountId: '3', type: 'account', enabled: false, readOnly: false });
  expect(service.active.value).toMatchObject({ id: '2', enabled: true });
  events.next({ accountId: '2', type: 'account', enabled: true, readOnly: true });
  expect(service.active.value).toMatchObject({ id: '2', readOnly: true });
  expect(service.find('3')?.enabled).toBe(false);
});

it('reloads the allowed actions when the trading server changes an account', async () => {
  const list = [json('2', 1, { actions: [{ name: 'CreateDeposit', enabled: true }] })];
  const { service, events, answer } = setUp(list);
  await service.refresh();
  expect(service.active.value?.actions).toEqual(['createDeposit']);
  let arrive = (): void => undefined;
  answer.isSent = new Promise((resolve) => {
    arrive = resolve;
  });
  // Requested before the event, so this list is outdated.
  const early = service.refresh();
  events.next({ accountId: '2', type: 'account', enabled: true, readOnly: true });
  arrive();
  answer.isSent = Promise.resolve().then(() => void list.splice(0, 1, json('2', 1, { actions: [] })));
  await early;
  expect(service.active.value?.actions).toEqual([]);
  await vi.waitFor(() => expect(service.active.value?.readOnly).toBe(true));
});

it('adds and selects a new account at once', async () => {
  const { service, written } = setUp([live], '2');
  await service.refresh();
  service.adopt(testAccount(other));
  expect(service.accounts.value.map(({ id }) => id)).toEqual(['2', '3']);
  expect(service.active.value?.id).toBe('3');
  expect(written).toEqual(['3']);
});

it('an outdated list does not overwrite newer events', async () => {
  const { service, events, answer } = setUp([live], '2');
  await service.refresh();
  events.next({ accountId: '2', type: 'figures', figures });
  let arrive = (): void => undefined;
  answer.isSent = new Promise((resolve) => {
    arrive = resolve;
  });
  const refreshes = [service.refresh()];
  events.next({ accountId: '2', type: 'figures', figures: { ...figures, balance: decimal(7500) } });
  service.adopt(testAccount(other));
  refreshes.push(service.refresh());
  arrive();
  await Promise.all(refreshes);
  expect(service.figures('2').value?.balance.toString()).toBe('7500');
  expect([service.accounts.value.map(({ id }) => id), service.active.value?.id]).toEqual([['2', '3'], '3']);
});

it('adds up live balances, with cents converted', async () => {
  const { service, events } = setUp([demo, live, json('4', 1, { tradingAccountType: 5, balance: '5000' })]);
  await service.refresh();
  expect(service.totals.value.balance.toString()).toBe('150');
  events.next({ accountId: '4', type: 'figures', figures });
  expect(service.totals.value.balance.toString()).toBe('170');
});

it('skips an unreadable account, keeps the others, and marks the list as incomplete', async () => {
  const { service } = setUp([demo, { id: '9' }, live]);
  await service.refresh();
  expect([service.accounts.value.map(({ id }) => id), service.isWhole]).toEqual([['1', '2'], false]);
  await expect(setUp([{ id: '9' }]).service.refresh()).rejects.toThrow();
});
