import { silentLog as log } from '../../testing/silentLog';
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { openDB } from 'idb';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { LogEntry } from '../../core/log/logger';
import { required } from '../../core/wire/json';
import { Database } from './database';
import { DiagnosticLog } from './diagnosticLog';
import { NamedStores } from './namedStores';
import { SecureStore } from './secureStore';
import type { Tables } from './tables';

const optionalText = (value: unknown): string => required(value, 'string');
const hours = 3_600_000;

/** Another tab has its own objects over the same database. */
const openTab = () => {
  const database = new Database(log);
  return { database, stores: new NamedStores(database, log), secrets: new SecureStore(database, log) };
};

const failing = (tables: Tables, isBroken: (key: string) => boolean): Tables => ({
  get: (...args) => tables.get(...args),
  addOnce: (...args) => tables.addOnce(...args),
  clear: (...args) => tables.clear(...args),
  append: (...args) => tables.append(...args),
  all: (...args) => tables.all(...args),
  change: (changes) => (changes.some(({ key }) => isBroken(key)) ? Promise.reject(new Error('No space')) : tables.change(changes)),
});

beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory());
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('named stores', () => {
  it.each([
    ['8 h', 8 * hours, 'kept'],
    ['8 h and 1 s', 8 * hours + 1000, undefined],
  ])('give an entry after %s as %s ms: %s', async (_, age, expected) => {
    const { stores } = openTab();
    vi.useFakeTimers({ toFake: ['Date'] });
    await stores.open('NewsPersistent').write('post-1', 'kept');
    await stores.open('Settings').write('theme', 'Brightness.dark');
    vi.setSystemTime(Date.now() + age);
    expect(await stores.open('NewsPersistent').read('post-1', optionalText)).toBe(expected);
    expect(await stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('count an entry of the wrong form as absent, and delete it alone', async () => {
    const store = openTab().stores.open('Settings');
    await store.writeAll({ language: 7, theme: 'Brightness.dark' });
    expect(await store.read('language', optionalText)).toBeUndefined();
    expect(await store.read('language', (value) => value)).toBeUndefined();
    expect(await store.read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('are shared by tabs: what is made once is the same in both, sign-out clears what is the user’s', async () => {
    const [first, second] = [openTab().stores, openTab().stores];
    const made = await Promise.all([first.open('Settings').readOrMake('id', 'a'), second.open('Settings').readOrMake('id', 'b')]);
    expect(made[0]).toBe(made[1]);
    await first.open('Chat').write('chat_user', 'Alex');
    await second.clearForSignOut();
    expect(await first.open('Chat').read('chat_user', optionalText)).toBeUndefined();
    expect(await first.open('Settings').read('id', optionalText)).toBe(made[0]);
  });
});

describe('secrets', () => {
  it('are read back by every tab and stand nowhere in the clear', async () => {
    const [first, second] = [openTab().secrets, openTab().secrets];
    await Promise.all([first.write('tokens', 'eyJ-secret'), second.write('code', '123456')]);
    expect([await second.read('tokens'), await first.read('code')]).toEqual(['eyJ-secret', '123456']);
    const raw = await openDB('qrv');
    const records = await raw.getAll('secure');
    const bytes = records.map(({ data, iv }) => Buffer.concat([Buffer.from(data), iv]).toString('latin1')).join();
    expect(bytes).not.toMatch(/eyJ|123456/);
    const key: CryptoKey = await raw.get('keys', 'device');
    await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();
    raw.close();
  });

  it('cannot take each other’s place, and one that is damaged goes alone', async () => {
    const { database, secrets } = openTab();
    await secrets.write('biometric', 'true');
    await secrets.write('code', 'hash');
    await database.change([{ table: 'secure', key: 'code', value: await database.get('secure', 'biometric') }]);
    expect(await secrets.read('code')).toBeUndefined();
    expect(await database.get('secure', 'code')).toBeUndefined();
    expect(await secrets.read('biometric')).toBe('true');
  });

  it('survive a moment in which the device does not give their key', async () => {
    const { database, secrets } = openTab();
    await secrets.write('tokens', 'pair');
    const get = database.get.bind(database);
    vi.spyOn(database, 'get').mockImplementation(async (table, key) =>
      table === 'keys' ? Promise.reject(new Error('Lost')) : get(table, key),
    );
    const next = new SecureStore(database, log);
    await next.read('tokens').catch(() => undefined);
    vi.restoreAllMocks();
    expect(await next.read('tokens')).toBe('pair');
  });

  it('survive a failed write of another one, which reaches its caller', async () => {
    const { database } = openTab();
    const secrets = new SecureStore(
      failing(database, (key) => key === 'activeAccountIdKey'),
      log,
    );
    await secrets.write('tokens', 'pair');
    await expect(secrets.write('activeAccountIdKey', '1001')).rejects.toThrow('No space');
    expect(await secrets.read('tokens')).toBe('pair');
  });
});

describe('the database', () => {
  it('is made anew once when it is damaged, also while another tab holds it', async () => {
    const other = await openDB('qrv', 1, { upgrade: (fresh) => void fresh.createObjectStore('strange') });
    other.addEventListener('versionchange', () => other.close());
    const { stores } = openTab();
    await stores.open('Settings').write('theme', 'Brightness.dark');
    expect(await openTab().stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('keeps everything when a newer version of the app has added to it', async () => {
    const { stores } = openTab();
    await stores.open('Settings').write('theme', 'Brightness.dark');
    const newer = await openDB('qrv', 2, { upgrade: (present) => void present.createObjectStore('new') });
    newer.addEventListener('versionchange', () => newer.close());
    expect(await stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('is not given up for one failure to open it', async () => {
    await openTab().stores.open('Settings').write('theme', 'Brightness.dark');
    vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
      throw new DOMException('Internal error opening backing store', 'UnknownError');
    });
    expect(await openTab().stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('goes on where the browser has cut the connection to it, as phones do while they sleep', async () => {
    const { stores } = openTab();
    const store = stores.open('Settings');
    await store.write('theme', 'Brightness.dark');
    for (const name of ['UnknownError', 'InvalidStateError']) {
      vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(() => {
        throw new DOMException('Connection to Indexed Database server lost', name);
      });
      expect(await store.read('theme', optionalText)).toBe('Brightness.dark');
    }
  });

  it('is not waited for where the browser never answers', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const unanswered = indexedDB.open('another');
    vi.spyOn(indexedDB, 'open').mockReturnValue(Object.assign(unanswered, { addEventListener: () => undefined }));
    const store = openTab().stores.open('Settings');
    const written = store.write('theme', 'Brightness.dark');
    await vi.advanceTimersByTimeAsync(8_000);
    await written;
    expect(await store.read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('is replaced by memory where there is none', async () => {
    vi.spyOn(indexedDB, 'open').mockImplementation(() => {
      throw new DOMException('Private mode', 'InvalidStateError');
    });
    const { stores, secrets } = openTab();
    await stores.open('Settings').write('theme', 'Brightness.dark');
    await secrets.write('tokens', 'pair');
    expect([await stores.open('Settings').read('theme', optionalText), await secrets.read('tokens')]).toEqual(['Brightness.dark', 'pair']);
  });
});

it('the diagnostic log keeps its newest lines and gives them as a file', async () => {
  const { database } = openTab();
  const lines = new DiagnosticLog(database, 20);
  const entry = (message: string): LogEntry => ({ time: new Date(), level: 'extended', name: 'main', tag: '', message });
  for (let i = 0; i < 30; i++) lines.write(entry(`line ${i}`));
  await lines.flush();
  lines.write(entry('last; "one"'));
  const rows = (await lines.export()).trimEnd().split('\r\n');
  expect(rows).toHaveLength(21);
  expect([rows[0], rows[1]?.split(';').at(-1), rows.at(-1)]).toEqual([
    'DateTime;Level;Name;Tag;Message',
    '"line 11"',
    expect.stringContaining('"last; ""one"""'),
  ]);
});
