import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ApiRequest } from '../../backend/request';
import { Database } from '../../backend/storage/database';
import { NamedStores } from '../../backend/storage/namedStores';
import { Logger } from '../core/logging/logger';
import { DeviceSettings } from './deviceSettings';

const log = new Logger('core', 'none', []);

beforeEach(() => void vi.stubGlobal('indexedDB', new IDBFactory()));

/** The app on this device, started anew over the same store. */
async function start(broker: { isReachable: boolean; settings: Record<string, string> }) {
  const sent: unknown[] = [];
  const send = async <T>(request: ApiRequest, read: (json: unknown) => T): Promise<T> => {
    if (!broker.isReachable) throw new Error('offline');
    if (request.method === 'POST') sent.push(request.body);
    return read(broker.settings);
  };
  const store = new NamedStores(new Database(log), log).open('Settings');
  const settings = new DeviceSettings({ store, client: () => ({ send }), configuration: { quotePeriod: 500, orderPeriod: 500 }, log });
  await settings.ready;
  return { settings, sent, store };
}

it('keeps the user’s choice made offline, against what the broker still has, and sends it later', async () => {
  const broker = { isReachable: false, settings: { theme: '1', default_quote_subscribe_period: '250' } };
  const first = await start(broker);
  await first.settings.changeTheme('dark');
  await first.settings.sync();

  broker.isReachable = true;
  const second = await start(broker);
  expect(second.settings.theme.value).toBe('dark');
  const serialNumber = await first.settings.serialNumber();
  broker.settings.theme = '0';
  await second.settings.sync();
  expect(second.sent).toContainEqual({ serialNumber, settings: { theme: '0' }, applicationId: 1 });
  expect([second.settings.theme.value, second.settings.quotePeriod]).toEqual(['dark', 250]);

  const third = await start(broker);
  await third.settings.sync();
  expect(third.sent).toEqual([]);
  expect(third.settings.quotePeriod).toBe(250);
});

it('drops addresses that another build has stored', async () => {
  const { store } = await start({ isReachable: false, settings: {} });
  await store.writeAll({ api: '{}', apiVersion: 8448 });
  await start({ isReachable: false, settings: {} });
  expect([await store.read('api', String), await store.read('apiVersion', String)]).toEqual([undefined, undefined]);
});
