import { fakeStorage } from '../../testing/fakeStorage';
import { silentLog as log } from '../../testing/silentLog';
import 'fake-indexeddb/auto';
import { forceCloseDatabase, IDBFactory } from 'fake-indexeddb';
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

/** Each tab has its own objects on the same database. */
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
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('named stores', () => {
  it.each([
    ['8 h', 8 * hours, 'kept'],
    ['8 h and 1 s', 8 * hours + 1000, undefined],
  ])('return an entry after %s as %s ms: %s', async (_, age, expected) => {
    const { stores } = openTab();
    vi.useFakeTimers({ toFake: ['Date'] });
    await stores.open('NewsPersistent').write('post-1', 'kept');
    await stores.open('Settings').write('theme', 'Brightness.dark');
    vi.setSystemTime(Date.now() + age);
    expect(await stores.open('NewsPersistent').read('post-1', optionalText)).toBe(expected);
    expect(await stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('treat an invalid entry as missing, and delete only that one', async () => {
    const store = openTab().stores.open('Settings');
    await store.writeAll({ language: 7, theme: 'Brightness.dark' });
    expect(await store.read('language', optionalText)).toBeUndefined();
    expect(await store.read('language', (value) => value)).toBeUndefined();
    expect(await store.read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('are shared by tabs: a value is created once, and signing out deletes user data in both', async () => {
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
  it('are readable in every tab and stored encrypted', async () => {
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

  it('cannot be swapped, and a corrupt one does not affect the others', async () => {
    const { database, secrets } = openTab();
    await secrets.write('biometric', 'true');
    await secrets.write('code', 'hash');
    await database.change([{ table: 'secure', key: 'code', value: await database.get('secure', 'biometric') }]);
    expect(await secrets.read('code')).toBeUndefined();
    expect(await database.get('secure', 'code')).toBeUndefined();
    expect(await secrets.read('biometric')).toBe('true');
  });

  it('survive a temporary failure to load their key', async () => {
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

  it.each([null, {}, 'key'])('can be stored again after their key was replaced by %j', async (damaged) => {
    const { database } = openTab();
    await database.change([{ table: 'keys', key: 'device', value: damaged }]);
    const [first, second] = [openTab().secrets, openTab().secrets];
    await Promise.all([first.write('tokens', 'pair'), second.write('code', 'hash')]);
    const next = openTab().secrets;
    expect([await next.read('tokens'), await next.read('code')]).toEqual(['pair', 'hash']);
  });

  it.each([null, 'key'])('cannot be signed as before if that key was replaced by %j', async (damaged) => {
    const { database, secrets } = openTab();
    const text = new Uint8Array([1]);
    const signed = await secrets.sign(text);
    const next = openTab().secrets;
    expect([await next.canSignAgain(), await next.sign(text)]).toEqual([true, signed]);
    await database.change([{ table: 'keys', key: 'signature', value: damaged }]);
    expect(await openTab().secrets.canSignAgain()).toBe(false);
  });

  it('are signed as before once there is space for the key, which is stored before them', async () => {
    const { database } = openTab();
    const secrets = new SecureStore(database, log);
    vi.spyOn(database, 'addOnce').mockRejectedValue(new Error('No space'));
    const text = new Uint8Array([1]);
    const signed = await secrets.sign(text);
    expect(await secrets.sign(text)).toEqual(signed);
    await expect(secrets.write('code', 'hash')).rejects.toThrow('No space');
    vi.restoreAllMocks();
    await secrets.write('code', 'hash');
    const next = openTab().secrets;
    expect([await next.canSignAgain(), await next.sign(text)]).toEqual([true, signed]);
  });

  it('survive a failed write of another one, which is reported to its caller', async () => {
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
  it('gets missing tables back, also while another tab has it open', async () => {
    const other = await openDB('qrv', 1, { upgrade: (fresh) => void fresh.createObjectStore('strange') });
    other.addEventListener('versionchange', () => other.close());
    const { stores } = openTab();
    await stores.open('Settings').write('theme', 'Brightness.dark');
    expect(await openTab().stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('keeps a signed-in user when an update adds a store', async () => {
    const { stores, secrets } = openTab();
    await secrets.write('tokens', 'pair');
    await stores.open('Settings').write('theme', 'Brightness.dark');
    const previous = await openDB('qrv', 2, { upgrade: (present) => present.deleteObjectStore('newspersistentcache_v1') });
    previous.close();
    const updated = openTab();
    expect(await updated.secrets.read('tokens')).toBe('pair');
    expect(await updated.stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
    await updated.stores.open('NewsPersistent').write('post-1', 'kept');
    expect(await updated.stores.open('NewsPersistent').read('post-1', optionalText)).toBe('kept');
  });

  it('keeps all data when an older version of the app opens it', async () => {
    const { stores } = openTab();
    await stores.open('Settings').write('theme', 'Brightness.dark');
    const newer = await openDB('qrv', 2, { upgrade: (present) => void present.createObjectStore('new') });
    newer.addEventListener('versionchange', () => newer.close());
    expect(await stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('is retried after a failed opening', async () => {
    await openTab().stores.open('Settings').write('theme', 'Brightness.dark');
    vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
      throw new DOMException('Internal error opening backing store', 'UnknownError');
    });
    expect(await openTab().stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('does not bring back the session of a user who has signed out while it could not be opened', async () => {
    vi.stubGlobal('localStorage', fakeStorage());
    const session = 'secureStorageTokensKey';
    await openTab().secrets.write(session, 'old');
    const run = async (end: (secrets: SecureStore) => Promise<void>) => {
      vi.spyOn(indexedDB, 'open').mockImplementation(() => {
        throw new DOMException('Internal error opening backing store', 'UnknownError');
      });
      const { secrets } = openTab();
      // Every sign-in deletes the previous session.
      await secrets.remove(session);
      await secrets.write(session, 'new');
      await end(secrets);
      vi.restoreAllMocks();
      return openTab().secrets.read(session);
    };
    expect(await run(async () => undefined)).toBe('old');
    expect(await run((secrets) => secrets.remove(session))).toBeUndefined();
  });

  it('is made anew only if no start could open it for an hour', async () => {
    vi.stubGlobal('localStorage', fakeStorage());
    vi.useFakeTimers({ toFake: ['Date'] });
    const read = () => openTab().stores.open('Settings').read('theme', optionalText);
    const readAfterFailure = async (age: number) => {
      vi.setSystemTime(Date.now() + age);
      const { open } = indexedDB;
      let failures = 2;
      vi.spyOn(indexedDB, 'open').mockImplementation((...args) => {
        if (failures-- > 0) throw new DOMException('Internal error opening backing store', 'UnknownError');
        return open.apply(indexedDB, args);
      });
      await read();
      vi.restoreAllMocks();
    };
    await openTab().stores.open('Settings').write('theme', 'Brightness.dark');
    await readAfterFailure(0);
    expect(await read()).toBe('Brightness.dark');
    await readAfterFailure(2 * hours);
    await readAfterFailure(hours / 2);
    expect(await read()).toBe('Brightness.dark');
    await readAfterFailure(0);
    await readAfterFailure(2 * hours);
    expect(await read()).toBeUndefined();
  });

  it('reopens after the browser closed its connection, as phones do during sleep', async () => {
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

  it.each([false, true])('loses nothing while a phone that woke up cannot open it, signed out: %s', async (isSignedOut) => {
    await openTab().stores.open('Journals').write('payments', 'open');
    const { stores, secrets } = openTab();
    await secrets.write('tokens', 'old');
    await stores.open('Settings').write('theme', 'Brightness.dark');
    await stores.open('Chat').write('chat_user', 'Alex');
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const lost = () => {
      throw new DOMException('Connection to Indexed Database server lost', 'UnknownError');
    };
    const connection = vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(lost);
    const opening = vi.spyOn(indexedDB, 'open').mockImplementation(lost);
    const read = secrets.read('tokens');
    await vi.advanceTimersByTimeAsync(600);
    expect(await read).toBe('old');
    await secrets.write('tokens', 'renewed once');
    // The browser reports the end of the old connection late.
    forceCloseDatabase(connection.mock.contexts[0] as never);
    const renewed = secrets.write('tokens', 'renewed');
    await vi.advanceTimersByTimeAsync(300);
    await renewed;
    if (isSignedOut) await stores.clearForSignOut();
    const unread = stores.open('Journals').read('payments', optionalText);
    opening.mockRestore();
    await vi.advanceTimersByTimeAsync(400);
    await secrets.write('tokens', 'renewed again');
    await vi.advanceTimersByTimeAsync(1_000);
    vi.useRealTimers();
    expect(await unread).toBe('open');
    const next = openTab();
    expect(await next.secrets.read('tokens')).toBe('renewed again');
    expect(await next.stores.open('Chat').read('chat_user', optionalText)).toBe(isSignedOut ? undefined : 'Alex');
    expect(await next.stores.open('Settings').read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('times out if the browser never responds', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const unanswered = indexedDB.open('another');
    vi.spyOn(indexedDB, 'open').mockReturnValue(Object.assign(unanswered, { addEventListener: () => undefined }));
    const store = openTab().stores.open('Settings');
    const written = store.write('theme', 'Brightness.dark');
    await vi.advanceTimersByTimeAsync(8_000);
    await written;
    expect(await store.read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('reports a write that a transaction of another page blocks, and works again afterwards', async () => {
    const { stores } = openTab();
    const store = stores.open('Settings');
    await store.write('theme', 'Brightness.dark');
    const other = (await openDB('qrv')).transaction('settingscache_v1', 'readwrite');
    let isHeld = true;
    const hold = async (): Promise<void> => {
      while (isHeld) await other.store.get('theme');
    };
    const held = hold();
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const written = expect(store.write('theme', 'Brightness.light')).rejects.toThrow();
    await vi.advanceTimersByTimeAsync(8_000);
    await written;
    isHeld = false;
    await held;
    await store.write('theme', 'Brightness.dark');
    expect(await store.read('theme', optionalText)).toBe('Brightness.dark');
  });

  it('falls back to memory if there is none', async () => {
    vi.spyOn(indexedDB, 'open').mockImplementation(() => {
      throw new DOMException('Private mode', 'InvalidStateError');
    });
    const { stores, secrets } = openTab();
    await stores.open('Settings').write('theme', 'Brightness.dark');
    await secrets.write('tokens', 'pair');
    expect([await stores.open('Settings').read('theme', optionalText), await secrets.read('tokens')]).toEqual(['Brightness.dark', 'pair']);
  });
});

it('the diagnostic log keeps what visitors have done, and nothing about the last user', async () => {
  const { database } = openTab();
  const log = new DiagnosticLog(database);
  const visit = async (message: string, isUser = false) => {
    await log.clearLastUser();
    if (isUser) await log.beginUser();
    log.write({ time: new Date(), level: 'extended', name: 'main', tag: '', message });
    return (await log.export()).match(/visit \d/g);
  };
  expect([await visit('visit 1'), await visit('visit 2')]).toEqual([['visit 1'], ['visit 1', 'visit 2']]);
  await visit('visit 3', true);
  expect(await visit('visit 4')).toEqual(['visit 4']);
});

it('the diagnostic log keeps its latest lines and exports them as a file', async () => {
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
