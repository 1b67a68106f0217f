import { silentLog as log } from '../../testing/silentLog';
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { Database } from '../../backend/storage/database';
import { NamedStores } from '../../backend/storage/namedStores';
import { readUser, type User } from '../../session/model/user';
import { Analytics } from './analytics';
import type { AnalyticsAdapter, AnalyticsEvent, Traits } from './analyticsAdapter';
import { campaignIn } from './campaignIn';
import { CollectorAdapter } from './collectorAdapter';

beforeEach(() => void vi.stubGlobal('indexedDB', new IDBFactory()));

function open(attribution: unknown, { search = '', hasServices = true } = {}) {
  const events: AnalyticsEvent[] = [];
  const broken: AnalyticsAdapter = {
    name: 'Broken',
    identify: () => Promise.reject(new Error()),
    event: () => Promise.reject(new Error()),
  };
  const identified: Traits[] = [];
  const listener: AnalyticsAdapter = {
    name: 'Listener',
    identify: (traits) => void identified.push(traits),
    event: (event) => void events.push(event),
  };
  const analytics = new Analytics({
    adapters: hasServices ? [broken, listener] : [],
    store: new NamedStores(new Database(log), log).open('AnalyticsStorage'),
    campaign: campaignIn(search),
    findAttribution: async () => attribution,
    log,
  });
  return { analytics, events, identified };
}

it('reports the first start and the install’s origin once, despite a failing service', async () => {
  const first = open({ campaign: 'spring' });
  await first.analytics.start();
  const second = open({ campaign: 'summer' });
  await second.analytics.start();
  second.analytics.logEvent('log_in_submitted', { login_type: 'phone', empty: '', missing: undefined, amount: 0 });
  await vi.waitFor(() => expect(second.events).toHaveLength(1));
  expect(first.events.map(({ name }) => name)).toEqual(['first_start', 'conversion_data']);
  expect(await second.analytics.attribution()).toEqual({ campaign: 'spring' });
  const installId = first.events[0]?.parameters.appsFlyerId;
  expect(second.events[0]?.parameters).toEqual({
    login_type: 'phone',
    amount: 0,
    advertisingId: '00000000-0000-0000-0000-000000000000',
    appsFlyerId: installId,
    deviceType: 'android',
    getAnonymousId: expect.any(String),
  });
});

it('keeps the campaign of the first start only, also without any service, and nothing else from the address', async () => {
  const first = open({}, { search: '?utm_source=partner&utm_campaign=&c=spring&deep_link_value=/start&userId=7', hasServices: false });
  await first.analytics.start();
  const second = open({ campaign: 'collected' }, { search: '?c=summer' });
  await second.analytics.start();
  expect(await second.analytics.attribution()).toEqual({ campaign: 'spring', media_source: 'partner' });
});

it('reports the campaign of the address instead of asking for one', async () => {
  const { analytics, events } = open({ campaign: 'collected' }, { search: `?campaign=${'x'.repeat(9000)}` });
  await analytics.start();
  await vi.waitFor(() => expect(events.map(({ name }) => name)).toEqual(['first_start', 'conversion_data']));
  expect(events[1]?.parameters.campaign).toBe('x'.repeat(200));
});

it('identifies a signed-in user once, and reports nothing about them after their sign-out', async () => {
  const { analytics, events, identified } = open({});
  const user = new BehaviorSubject<User | undefined>(undefined);
  analytics.follow(user);
  const alex = readUser({ id: 'u-1', isSigned: true, countryId: 826, email: 'alex@example.com', fullName: '' });
  for (const each of [alex, { ...alex }]) user.next(each);
  analytics.logEvent('Transfer.Start');
  user.next(undefined);
  analytics.logEvent('register_clicked');
  await vi.waitFor(() => expect(events).toHaveLength(2));
  expect(identified).toEqual([{ id: 'u-1', countryId: 826, email: 'alex@example.com' }]);
  expect(events.map(({ parameters }) => parameters.userId)).toEqual(['u-1', undefined]);
});

it('sends events in batches, and a lost batch with the next one', async () => {
  vi.useFakeTimers();
  const sent: string[][] = [];
  const fetch = vi.fn(async (_: string, init: RequestInit) => {
    sent.push(JSON.parse(String(init.body)).events.map(({ name }: AnalyticsEvent) => name));
    return new Response('{}', { status: sent.length < 3 ? 500 : 200 });
  });
  const standIn = new CollectorAdapter('/outside/analytics', fetch as unknown as typeof globalThis.fetch, log);
  const send = (name: string) => standIn.event({ name, time: new Date(), parameters: {} });
  for (const names of [['a', 'b'], ['c'], ['d']]) {
    names.forEach(send);
    await vi.advanceTimersByTimeAsync(1000);
  }
  vi.useRealTimers();
  expect(sent).toEqual([
    ['a', 'b'],
    ['a', 'b', 'c'],
    ['c', 'd'],
  ]);
});
