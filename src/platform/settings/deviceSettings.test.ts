import { silentLog as log } from '../../testing/silentLog';
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ApiRequest } from '../../backend/http/request';
import { Database } from '../../backend/storage/database';
import { NamedStores } from '../../backend/storage/namedStores';
import { DeviceSettings } from './deviceSettings';
import { SettingsSync } from './settingsSync';

beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.stubGlobal('navigator', { language: 'de-DE' });
});

type Texts = Record<string, string>;

/** Restarts the app on the same storage. */
async function start(broker: { readonly isReachable: boolean; readonly settings: Texts | Promise<Texts> }) {
  const sent: unknown[] = [];
  const send = async <T>(request: ApiRequest, read: (json: unknown) => T): Promise<T> => {
    if (!broker.isReachable) throw new Error('offline');
    if (request.method !== 'POST') return read(await broker.settings);
    sent.push(request.body);
    return read(undefined);
  };
  const store = new NamedStores(new Database(log), log).open('Settings');
  const settings = new DeviceSettings({ store, configuration: { quotePeriod: 500, orderPeriod: 500 }, log });
  const sync = new SettingsSync({ settings, store, client: { send }, log });
  await settings.ready;
  return { settings, sync, sent, store };
}

it('keeps a choice made offline over the broker’s value, and synchronises it later', async () => {
  const broker = { isReachable: false, settings: { theme: '1', default_quote_subscribe_period: '250' } };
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
