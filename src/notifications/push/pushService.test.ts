import { BehaviorSubject, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PushMessages } from '../../platform/pushMessages';
import { keptLog } from '../../testing/keptLog';
import { PushService } from './pushService';
import type { Delivery } from './pushStream';

const page = { hidden: false, listeners: new Set<() => void>() };

beforeEach(() => {
  page.hidden = false;
  vi.stubGlobal('location', { origin: 'https://app.test' });
  vi.stubGlobal('document', {
    get hidden() {
      return page.hidden;
    },
    addEventListener: (_: string, listener: () => void) => page.listeners.add(listener),
    removeEventListener: (_: string, listener: () => void) => page.listeners.delete(listener),
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function look(isVisible: boolean): void {
  page.hidden = !isVisible;
  for (const listener of page.listeners) listener();
}

const settled = () => new Promise((resolve) => setTimeout(resolve));

function start({ isLinked = true, hasPhone = false } = {}) {
  const deliveries = new Subject<Delivery>();
  const pushed = new Subject<unknown>();
  const refusals = new Subject<void>();
  const listen = vi.fn();
  const session = { isDeviceLinked$: new BehaviorSubject(isLinked) };
  const settings = {
    isPushEnabled$: new BehaviorSubject(true),
    serialNumber: async () => 'dev-1',
    keepPushToken: vi.fn(async () => undefined),
  };
  const transport = { name: 'Pushy' as const, open: vi.fn(async () => 'push-1'), close: vi.fn(async () => 'push-1') };
  const webPush = { open: vi.fn(async () => undefined), close: vi.fn(async () => undefined) };
  const openLink = vi.fn();
  const showOnPhone = vi.fn(async () => hasPhone);
  const clearPhone = vi.fn(async () => undefined);
  const { log, entries } = keptLog();
  const service = new PushService({
    transport,
    streamOf: (token) => `/messages?token=${token}`,
    stream: { deliveries, gaps: new Subject(), refusals, listen },
    webPush,
    phone: { show: showOnPhone, clear: clearPhone, pushed },
    settings,
    session,
    openLink,
    log,
  });
  const come = async (message: object, isOwn = true) => {
    deliveries.next({ payload: { title: 'Deposit', body: 'Secret news', ...message }, isOwn });
    await settled();
    return service.card.value?.title;
  };
  const user = (accounts: readonly string[]) => ({
    hasAccount: async (number: string) => accounts.includes(number),
    markRead: vi.fn(),
    hideAmounts: (text: string) => text,
    messages: new PushMessages(),
    isListOpen$: new BehaviorSubject(false),
    readIds: new BehaviorSubject<ReadonlySet<string>>(new Set()),
  });
  return {
    service,
    session,
    settings,
    transport,
    webPush,
    pushed,
    refusals,
    listen,
    openLink,
    showOnPhone,
    clearPhone,
    entries,
    come,
    user,
  };
}

it('shows messages received while locked to their user, and not to the next one', async () => {
  const first = start();
  expect(await first.come({})).toBeUndefined();
  first.service.attach(first.user([]));
  await settled();
  expect(first.service.card.value?.title).toBe('Deposit');

  const { service, session, come, user } = start();
  await come({});
  session.isDeviceLinked$.next(false);
  service.forget();
  // Messages still belong to the old user until the broker knows the new one.
  await come({});
  service.attach(user([]));
  session.isDeviceLinked$.next(true);
  await settled();
  expect(service.card.value).toBeUndefined();
  expect(await come({ title: 'Welcome' })).toBe('Welcome');
  service.forget();
  expect(service.card.value).toBeUndefined();
});

it.each([
  ['about an account of the user', { 'trading-account': '500001' }, true, 'Deposit'],
  ['about another account', { 'trading-account': '500009' }, true, undefined],
  ['about no account', { 'trading-account': '' }, true, 'Deposit'],
  ['for everybody, with nobody signed in', { landing: 'true' }, false, 'Deposit'],
  ['for a user, with nobody signed in', { landing: 'yes' }, false, undefined],
])('a message %s', async (_, message, isSignedIn, expected) => {
  const { service, come, user } = start({ isLinked: isSignedIn });
  if (isSignedIn) service.attach(user(['500001']));
  expect(await come(message)).toBe(expected);
});

it('uses a system notification once while the app is hidden, otherwise a banner later', async () => {
  const withPhone = start({ hasPhone: true });
  look(false);
  await withPhone.come({});
  await withPhone.come({}, false);
  look(true);
  await settled();
  expect([withPhone.showOnPhone.mock.calls.length, withPhone.service.card.value]).toEqual([1, undefined]);

  const without = start();
  without.service.attach(without.user([]));
  look(false);
  expect(await without.come({})).toBeUndefined();
  look(true);
  await settled();
  expect(without.service.card.value?.title).toBe('Deposit');
});

it('marks an opened message as read, also one opened before unlocking, and does not log it', async () => {
  const { service, openLink, come, user, entries } = start();
  service.open({ id: 'n-1', link: '/1001/portfolio' });
  const receiver = user([]);
  service.attach(receiver);
  await come({ uniqueMessageId: 'n-2', link: 7 });
  if (service.card.value) service.open(service.card.value);
  expect([vi.mocked(receiver.markRead).mock.calls, openLink.mock.calls]).toEqual([[['n-1'], ['n-2']], [['/1001/portfolio']]]);
  expect(service.card.value).toBeUndefined();
  expect(JSON.stringify(entries)).not.toMatch(/Secret|Deposit|push-1/);
});

it('shows a message once that comes twice, also if the stream has missed it', async () => {
  const { service, pushed, come, user } = start();
  service.attach(user([]));
  const push = async (message: object) => {
    pushed.next({ title: 'Margin call', body: '', ...message });
    await settled();
    return service.card.value?.title;
  };
  expect(await push({})).toBeUndefined();
  expect(await push({ uniqueMessageId: 'n-1' })).toBe('Margin call');
  service.close();
  expect(await come({ uniqueMessageId: 'n-1' })).toBeUndefined();
  expect(await come({ uniqueMessageId: 'n-2' })).toBe('Deposit');
  service.close();
  expect(await push({ uniqueMessageId: 'n-2' })).toBeUndefined();
});

it('receives messages while a user is signed in and has them enabled', async () => {
  const { session, settings, transport, webPush } = start();
  await settled();
  expect(settings.keepPushToken).toHaveBeenCalledWith('push-1', 'Pushy');
  settings.isPushEnabled$.next(false);
  await settled();
  settings.isPushEnabled$.next(true);
  await settled();
  session.isDeviceLinked$.next(false);
  await settled();
  for (const { open, close } of [transport, webPush]) expect([open.mock.calls.length, close.mock.calls.length]).toEqual([2, 2]);
});

it('receives messages after a switch was turned off and on quickly', async () => {
  const { settings, transport } = start();
  await settled();
  let finish = (_: string): void => undefined;
  transport.close.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  for (const isEnabled of [false, true]) {
    settings.isPushEnabled$.next(isEnabled);
    await settled();
  }
  // A pending older request must not arrive after the newer one.
  expect(transport.open).toHaveBeenCalledOnce();
  finish('push-1');
  await settled();
  expect(transport.open).toHaveBeenCalledTimes(2);
});

it('backs off while the push service keeps revoking its tokens', async () => {
  vi.useFakeTimers();
  const { transport, listen, refusals } = start();
  listen.mockImplementation(() => refusals.next());
  await vi.advanceTimersByTimeAsync(600_000);
  expect(transport.open.mock.calls.length).toBeLessThan(20);
});

it('shows no message that is in the open list, and none that was read there', async () => {
  const { service, clearPhone, come, user } = start();
  const receiver = user([]);
  service.attach(receiver);
  expect(await come({ uniqueMessageId: 'n-1' })).toBe('Deposit');
  receiver.isListOpen$.next(true);
  expect(service.card.value).toBeUndefined();
  expect(await come({ uniqueMessageId: 'n-2' })).toBeUndefined();
  expect(await come({ title: 'Not in the list' })).toBe('Not in the list');

  receiver.isListOpen$.next(false);
  expect(await come({ uniqueMessageId: 'n-3' })).toBe('Deposit');
  receiver.readIds.next(new Set(['n-3']));
  expect(service.card.value).toBeUndefined();
  expect(clearPhone).toHaveBeenLastCalledWith(new Set(['n-3']));
});
