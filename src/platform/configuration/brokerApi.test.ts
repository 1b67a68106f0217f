import { afterEach, expect, it, vi } from 'vitest';
import { silentLog as log } from '../../testing/silentLog';
import { BrokerApi } from './brokerApi';

afterEach(() => void vi.useRealTimers());

it('does not hold up requests while the database is blocked, nor replace newer addresses with the stored ones', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('location', { origin: 'https://app.test' });
  const addresses = (base: string) => ({ news: JSON.stringify({ base, version: 'v1', path: 'news' }) });
  const stored = new Map<string, unknown>([
    ['apiVersion', 8449],
    ['api', JSON.stringify(addresses('https://old.test'))],
  ]);
  let unblock = (): void => undefined;
  const blocked = new Promise<void>((resolve) => (unblock = resolve));
  const store = {
    read: <T>(key: string, read: (value: unknown) => T) => blocked.then(() => read(stored.get(key))),
    writeAll: async () => undefined,
    remove: async () => undefined,
  };
  const api = new BrokerApi({ own: { domains: new Map(), descriptors: new Map() }, store, log });
  const ready = vi.fn();
  void api.ready.then(ready);
  await vi.advanceTimersByTimeAsync(2_000);
  expect(ready).toHaveBeenCalled();
  await api.adopt([addresses('https://new.test')]);
  unblock();
  await vi.advanceTimersByTimeAsync(0);
  expect(api.descriptors.get('news')?.base).toBe('https://new.test');
});
