import { silentLog as log } from '../../testing/silentLog';
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ApiDescriptor, ApiModel } from '../../backend/http/apiModel';
import type { ApiRequest } from '../../backend/http/request';
import { Database } from '../../backend/storage/database';
import { NamedStores } from '../../backend/storage/namedStores';
import { BrokerApi } from '../configuration/brokerApi';
import { DeviceSettings } from './deviceSettings';
import { SettingsSync } from './settingsSync';

beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.stubGlobal('navigator', { language: 'de-DE' });
  vi.stubGlobal('location', { origin: 'https://app.test' });
});

type Texts = Record<string, string | null>;

const descriptor = (base: string): ApiDescriptor => ({ base, version: 'v1', path: '/news', properties: {} });
const own = {
  domains: new Map(),
  descriptors: new Map([
    ['news', descriptor('/api')],
    ['data', descriptor('/api')],
  ]),
};

/** Restarts the app on the same storage. */
async function start(
  broker: { readonly isReachable: boolean; readonly settings: Texts | Promise<Texts> },
  hasUser = true,
  built: ApiModel = own,
) {
  const sent: unknown[] = [];
  const send = async <T>(request: ApiRequest, read: (json: unknown) => T): Promise<T> => {
    if (!broker.isReachable) throw new Error('offline');
    if (request.method !== 'POST') return read(await broker.settings);
    sent.push(request.body);
    return read(undefined);
  };
  const store = new NamedStores(new Database(log), log).open('Settings');
  const settings = new DeviceSettings({ store, configuration: { quotePeriod: 500, orderPeriod: 500 }, log });
  const api = new BrokerApi({ own: built, store, log });
  const sync = new SettingsSync({ settings, api, store, client: { send }, hasUser: () => hasUser, log });
  await Promise.all([settings.ready, api.ready]);
  return { settings, api, sync, sent, store };
}

it('keeps a choice made offline over the broker’s value, and synchronises it later', async () => {
  const broker = { isReachable: false, settings: { language: 'en', theme: '1', default_quote_subscribe_period: '250' } };
  const first = await start(broker);
  await first.settings.changeTheme('dark');
  await first.sync.run();

  broker.isReachable = true;
  const second = await start(broker);
  expect(second.settings.theme.value).toBe('dark');
  const serialNumber = await first.settings.serialNumber();
  broker.settings.theme = '0';
  await second.sync.run();
  expect(second.sent).toContainEqual({ serialNumber, settings: { theme: '0' }, applicationId: 1 });
  expect([second.settings.theme.value, second.settings.quotePeriod]).toEqual(['dark', 250]);

  // The app's language, not the device's preferred one.
  expect(second.sent).toContainEqual(expect.objectContaining({ properties: expect.objectContaining({ language: 'en', country: 'en' }) }));

  const third = await start(broker);
  await third.sync.run();
  expect(third.sent).toEqual([]);
  expect(third.settings.quotePeriod).toBe(250);
});

it('sends a choice to the broker also if the device cannot store it', async () => {
  const { settings, sent, store } = await start({ isReachable: true, settings: {} });
  vi.spyOn(store, 'writeAll').mockRejectedValueOnce(new Error('No space'));
  await settings.changeTheme('dark');
  await vi.waitFor(() => expect(sent).toContainEqual(expect.objectContaining({ settings: { theme: '0' } })));
  expect(settings.theme.value).toBe('dark');
});

it('has a serial number of its own also if the device cannot store it', async () => {
  const numbers = await Promise.all(
    ['first', 'second'].map(async () => {
      const { settings, store } = await start({ isReachable: true, settings: {} });
      vi.spyOn(store, 'readOrMake').mockRejectedValue(new Error('No space'));
      const number = await settings.serialNumber();
      expect(await settings.serialNumber()).toBe(number);
      return number;
    }),
  );
  expect(new Set(numbers).size).toBe(2);
});

it('a pending response does not overwrite a newer choice', async () => {
  let answer: ((settings: Texts) => void) | undefined;
  const { settings, sync } = await start({
    isReachable: true,
    get settings() {
      return new Promise<Texts>((resolve) => {
        answer = resolve;
      });
    },
  });
  const syncing = sync.run();
  await vi.waitFor(() => expect(answer).toBeDefined());
  await settings.changeTheme('dark');
  await new Promise((resolve) => setImmediate(resolve));
  answer?.({ theme: '1' });
  await syncing;
  expect(settings.theme.value).toBe('dark');
});

it('uses the addresses that the broker sends, at later starts of the same build too', async () => {
  const bases = ({ api }: { readonly api: BrokerApi }) => [...api.descriptors].map(([name, { base }]) => `${name} ${base}`);
  const sent = [{ news: descriptor('https://news.test') }, { data: descriptor('javascript:alert(1)') }, { chat: { base: 7 } }, 'rubbish'];
  const broker = { isReachable: true, settings: { api: JSON.stringify({ value: sent }) } as Texts };
  const first = await start(broker);
  expect(bases(first)).toEqual(['news /api', 'data /api']);
  await first.sync.run();
  expect(bases(first)).toEqual(['news https://news.test', 'data /api']);

  broker.isReachable = false;
  expect(bases(await start(broker))).toEqual(['news https://news.test', 'data /api']);
  await first.store.write('apiVersion', 8448);
  expect(bases(await start(broker))).toEqual(['news /api', 'data /api']);
  expect(await first.store.read('api', String)).toBeUndefined();

  broker.isReachable = true;
  broker.settings = { api: '{' };
  await first.sync.run();
  expect(bases(first)).toEqual(['news /api', 'data /api']);
});

it('forgets the addresses that the broker has sent when it has moved, and the build names others', async () => {
  const broker = { isReachable: true, settings: { api: JSON.stringify([{ news: descriptor('https://old.test') }]) } };
  await (await start(broker)).sync.run();
  broker.isReachable = false;
  const { api } = await start(broker, true, { ...own, descriptors: new Map([['news', descriptor('https://new.test')]]) });
  expect(api.descriptors.get('news')?.base).toBe('https://new.test');
});

it('takes over the switch for push messages only at a sign-in, and only where nobody has chosen', async () => {
  const broker = { isReachable: true, settings: { enable_push: 'false' } as Texts };
  const isEnabled = async (hasUser = true) => {
    const { settings, sync } = await start(broker, hasUser);
    await sync.run();
    return settings.isPushEnabled$.value;
  };
  expect([await isEnabled(false), await isEnabled()]).toEqual([true, false]);
  broker.settings = { enable_push: 'true' };
  expect(await isEnabled()).toBe(false);

  await (await start(broker)).settings.forgetUser();
  expect([await isEnabled(false), await isEnabled()]).toEqual([true, true]);
  broker.settings = { enable_push: 'false' };
  expect(await isEnabled()).toBe(true);

  const { settings } = await start(broker);
  await settings.enablePush(true);
  await settings.forgetUser();
  expect(await isEnabled()).toBe(true);
});

it('keeps what the device has if the broker sends `null`', async () => {
  const { settings, sync } = await start({ isReachable: true, settings: { theme: null, enable_push: null } });
  await sync.run();
  expect([settings.theme.value, settings.isPushEnabled$.value]).toEqual([undefined, true]);
});

it('turns messages off on this device alone', async () => {
  const { settings, sync, sent } = await start({ isReachable: true, settings: {} });
  await settings.enablePush(false, false);
  await sync.run();
  expect([settings.isPushEnabled$.value, JSON.stringify(sent).includes('enable_push')]).toEqual([false, false]);
});

it('sends the language as a choice of the user only if it is one', async () => {
  const { settings, sync, sent } = await start({ isReachable: true, settings: {} });
  await sync.run();
  expect(sent).not.toContainEqual(expect.objectContaining({ settings: expect.anything() }));
  await settings.changeLanguage('es-MX');
  await vi.waitFor(() => expect(sent).toContainEqual(expect.objectContaining({ settings: { language: 'es-MX', country: 'MX' } })));
});

it('applies a user’s language and theme until they sign out, and ignores languages that the app does not have', async () => {
  const broker = { isReachable: true, settings: { language: 'es-MX', theme: '0' } };
  await (await start(broker, false)).sync.run();
  const first = await start(broker);
  expect([first.settings.language.value, first.settings.theme.value]).toEqual([undefined, undefined]);
  await first.settings.changeTheme('light');
  broker.settings.theme = '0';
  await first.sync.run();
  const second = await start(broker);
  expect([second.settings.language.value, second.settings.theme.value]).toEqual(['es-MX', 'dark']);
  broker.settings.language = 'fr';
  await second.sync.run();
  await second.settings.forgetUser();
  expect([second.settings.language.value, second.settings.theme.value]).toEqual([undefined, 'light']);
  const third = await start(broker, false);
  expect([third.settings.language.value, third.settings.theme.value]).toEqual([undefined, 'light']);
});
