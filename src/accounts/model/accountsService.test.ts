import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { decimal } from '../../core/decimal';
import type { Translate } from '../../l10n/texts';
import { silentLog } from '../../testing/silentLog';
import { accountJson, testAccount } from '../../testing/testAccount';
import type { AccountEvent, AccountFigures } from './account';
import { AccountsService } from './accountsService';
import { accountTypeName } from './accountText';

const json = (id: string, serverType: 0 | 1, more?: object) => accountJson({ id, serverType, balance: '100', equity: '100', ...more });

const figures: AccountFigures = {
  leverage: 100,
  balance: decimal(7000),
  equity: decimal(7000),
  volume: decimal(0),
  marginFree: decimal(7000),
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

const archived = { isArchived: true };

it.each([
  ['the stored one', [demo, live, other], '3', '3', []],
  ['the first live one if none is stored', [demo, json('5', 1, archived), live], undefined, '2', ['2']],
  ['the first one if none is live', [demo], undefined, '1', ['1']],
  ['none without accounts', [], undefined, undefined, []],
  // Never another account in place of one that the broker does not list.
  ['the stored one although it is missing', [live, other], '1', '1', []],
  ['another live one if the stored one is archived', [json('2', 1, archived), demo, other], '2', '3', ['3']],
  ['an archived demo one rather than a live one', [json('1', 0, archived), live], '1', '1', []],
])('selects %s', async (_, list, stored, wanted, written) => {
  const { service, written: kept } = setUp(list, stored);
  await service.refresh();
  expect(service.selectedId.value).toBe(wanted);
  expect(kept).toEqual(written);
});

it('follows the page of another account without selecting it, and the user anywhere', async () => {
  const { service, written } = setUp([demo, live, other], '1');
  await service.refresh();
  const selections: string[] = [];
  service.selections.subscribe((id) => selections.push(id));
  service.view('2');
  await service.refresh();
  expect([service.active.value?.id, service.selectedId.value, written]).toEqual(['2', '1', []]);
  service.select('1');
  expect([service.active.value?.id, selections]).toEqual(['1', ['1']]);
});

it('has no active account while the broker leaves it out, and tells once that it was archived', async () => {
  const list = [demo, live];
  const { service } = setUp(list, '1');
  const restricted: string[] = [];
  service.restrictions.subscribe(({ id }) => restricted.push(id));
  await service.refresh();
  list.splice(0, 1);
  await service.refresh();
  expect([service.active.value, service.selectedId.value]).toEqual([undefined, '1']);
  list.unshift(demo);
  await service.refresh();
  expect(service.active.value?.id).toBe('1');
  list.splice(0, 1, json('1', 0, archived));
  await service.refresh();
  await service.refresh();
  expect([restricted, service.selectedId.value]).toEqual([['1'], '1']);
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
  service.add(testAccount(other));
  refreshes.push(service.refresh());
  arrive();
  await Promise.all(refreshes);
  expect(service.figures('2').value?.balance.toString()).toBe('7500');
  expect(service.accounts.value.map(({ id }) => id)).toEqual(['2', '3']);
});

it('adds up live balances by currency, with cents converted', async () => {
  const euros = json('5', 1, { currency: 'EUR', balance: '30' });
  const { service, events } = setUp([demo, live, json('4', 1, { tradingAccountType: 5, balance: '5000' }), euros]);
  const balances = () => service.totals.value?.map(({ currency, balance }) => `${balance} ${currency}`);
  await service.refresh();
  expect(balances()).toEqual(['150 USD', '30 EUR']);
  events.next({ accountId: '4', type: 'figures', figures });
  expect(balances()).toEqual(['170 USD', '30 EUR']);
});

it('gives no total while the balance of a live account is unknown', async () => {
  const { service, events } = setUp([live, json('4', 1, { balance: null }), json('5', 1, { balance: null, ...archived })]);
  await service.refresh();
  expect(service.totals.value).toBeUndefined();
  events.next({ accountId: '4', type: 'figures', figures });
  expect(service.totals.value?.map(({ balance }) => balance.toString())).toEqual(['7100']);
});

it('skips an unreadable account, keeps the others, and gives no total', async () => {
  const { service } = setUp([demo, { id: '9' }, live]);
  await service.refresh();
  expect([service.accounts.value.map(({ id }) => id), service.totals.value]).toEqual([['1', '2'], undefined]);
  await expect(setUp([{ id: '9' }]).service.refresh()).rejects.toThrow();
});

it('counts an account once, also one of a type that only the broker knows', async () => {
  const gold = json('4', 1, { tradingAccountType: 9, tradingAccountTypeName: 'Gold' });
  const { service } = setUp([gold, live, gold]);
  await service.refresh();
  expect(service.accounts.value.map((account) => accountTypeName(account, String as Translate))).toEqual(['Gold', 'account_type_ecn']);
  expect(service.totals.value?.map(({ balance }) => balance.toString())).toEqual(['200']);
});
