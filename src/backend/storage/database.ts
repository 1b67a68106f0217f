import { deleteDB, type IDBPDatabase, type IDBPTransaction, openDB } from 'idb';
import { delay } from '../../core/async/delay';
import { retry } from '../../core/async/retry';
import { unblockedTimeout } from '../../core/async/unblockedTimeout';
import { withTimeout } from '../../core/async/withTimeout';
import type { Logger } from '../../core/log/logger';
import { MemoryTables } from './memoryTables';
import { openingFailure } from './openingFailure';
import { renewDatabases } from './renewDatabases';
import { storedSession } from './storedEntries';
import { objectStoresOf, storeNames } from './stores';
import { type Change, isPresent, type Tables } from './tables';

const retryDelay = 200;
/** Milliseconds between two attempts to open a database that is lost. */
const returnPause = 1_000;
/** Milliseconds for opening the database, and for each transaction. */
const timeout = 8_000;
const logTable = 'diagnosticLogs';
const keyedTables = [
  storedSession.table,
  'keys',
  ...storeNames.flatMap((name) => Object.values(objectStoresOf(name)).filter((each) => each !== undefined)),
];

/** Phones cut the connection to the database while they sleep, and report it late or never. */
const isCut = (error: unknown): boolean => error instanceof Error && (error.name === 'UnknownError' || error.name === 'InvalidStateError');

/** The device's database, shared by all tabs. Without one, everything stays in memory. */
export class Database implements Tables {
  readonly #log: Logger;
  #tables: Promise<Tables> | undefined;
  #hasWorked = false;
  /** What this run has read and written, by table and key. While the database is lost, nothing of it may seem to be missing. */
  readonly #known = new Map<string, Map<string, unknown>>();

  constructor(log: Logger) {
    this.#log = log;
  }

  async get(table: string, key: string): Promise<unknown> {
    const value = await this.#use((tables) => tables.get(table, key));
    this.#note({ table, key, value });
    return value;
  }

  async change(changes: readonly Change[]): Promise<void> {
    await this.#use(async (tables) => {
      const { table, key } = storedSession;
      const isRemoved = changes.some((each) => each.table === table && each.key === key && each.value === undefined);
      if (isRemoved && tables instanceof MemoryTables && (await tables.get(table, key)) !== undefined) openingFailure.noteSignOut();
      return tables.change(changes);
    });
    changes.forEach(this.#note);
  }

  async addOnce(table: string, key: string, value: unknown, isValid = isPresent): Promise<unknown> {
    const stored = await this.#use((tables) => tables.addOnce(table, key, value, isValid));
    this.#note({ table, key, value: stored });
    return stored;
  }

  async clear(tables: readonly string[]): Promise<void> {
    await this.#use((all) => all.clear(tables));
    for (const table of tables) this.#known.delete(table);
  }

  async append(table: string, values: readonly unknown[], limit: number): Promise<void> {
    return this.#use((tables) => tables.append(table, values, limit));
  }

  async all(table: string): Promise<readonly unknown[]> {
    return this.#use((tables) => tables.all(table));
  }

  /** Retries once on a new connection, so every operation here has to be idempotent. */
  async #use<Result>(work: (tables: Tables) => Promise<Result>): Promise<Result> {
    const opened = this.#opened();
    const tables = await opened;
    try {
      return await work(tables);
    } catch (error) {
      if (!isCut(error)) throw error;
      if (this.#tables === opened) this.#tables = undefined;
      return work(await this.#opened());
    }
  }

  #opened(): Promise<Tables> {
    this.#tables ??= this.#openInTime().catch((error: unknown) => {
      this.#log.exception('There is no database: nothing outlives this run', error, 'Database');
      return this.#hasWorked ? this.#replaceLost() : new MemoryTables();
    });
    return this.#tables;
  }

  #replaceLost(): MemoryTables {
    const memory: MemoryTables = new MemoryTables(async (table, key) => {
      const known = this.#known.get(table);
      return known?.has(key) ? known.get(key) : (await returned).get(table, key);
    });
    const returned = withTimeout(
      timeout,
      () => this.#comeBack(memory),
      () => new Error('The database is lost'),
    );
    returned.catch(() => undefined);
    return memory;
  }

  readonly #note = ({ table, key, value }: Change): void => {
    const known = this.#known.get(table) ?? new Map<string, unknown>();
    this.#known.set(table, known.set(key, value));
  };

  /** After a sleep, a phone's database may be back only after some seconds. Then it gets what has changed meanwhile. */
  async #comeBack(memory: MemoryTables): Promise<Tables> {
    for (;;) {
      await delay(returnPause);
      // A phone that wakes up may never answer the first attempts.
      const tables = await Promise.race([this.#open(), delay(timeout)]).catch(() => undefined);
      if (!tables) continue;
      // All other operations wait for it, so that nothing changes in the memory any more.
      const moved = memory.moveTo(tables).then(
        () => tables,
        () => memory,
      );
      this.#tables = moved;
      if ((await moved) === tables) return tables;
    }
  }

  /** Some browsers never answer, and the app cannot start without an answer. */
  async #openInTime(): Promise<Tables> {
    let isOver = false;
    const opening = this.#openAnyhow().finally(() => {
      isOver = true;
    });
    const tables = await Promise.race([opening, unblockedTimeout(timeout, () => isOver)]);
    return tables ?? (isOver ? opening : Promise.reject(new Error('No answer')));
  }

  #openAnyhow(): Promise<Tables> {
    return retry(() => this.#open(), { delays: [retryDelay] }).catch((error: unknown) => {
      // That signs the user out, and loses what is known about open payments and orders.
      if (this.#hasWorked || !openingFailure.isLasting()) throw error;
      this.#log.exception('The database cannot be opened: it is made anew', error, 'Database');
      return deleteDB(storedSession.database).then(() => this.#open());
    });
  }

  /**
   * Opens the database in its present version. If a table is missing, as after an update that adds a store, it is opened
   * again with the next version: that creates the table and keeps all others.
   */
  async #open(version?: number): Promise<Tables> {
    const database = await openDB(storedSession.database, version, {
      upgrade(present) {
        const missing = keyedTables.filter((table) => !present.objectStoreNames.contains(table));
        for (const table of missing) present.createObjectStore(table);
        if (!present.objectStoreNames.contains(logTable)) present.createObjectStore(logTable, { autoIncrement: true });
      },
      // Another tab upgrades or deletes the database and waits for this connection to close. The next use opens it again.
      blocking: () => database.close(),
    }).catch((error: unknown) => {
      if (this.#hasWorked && isCut(error)) renewDatabases();
      throw error;
    });
    if ([...keyedTables, logTable].every((table) => database.objectStoreNames.contains(table))) {
      this.#hasWorked = true;
      if (openingFailure.end()) await database.delete(storedSession.table, storedSession.key);
      return new StoredTables(database);
    }
    const next = database.version + 1;
    database.close();
    return this.#open(next);
  }
}

class StoredTables implements Tables {
  readonly #database: IDBPDatabase;

  constructor(database: IDBPDatabase) {
    this.#database = database;
  }

  get(table: string, key: string): Promise<unknown> {
    return this.#transact([table], 'readonly', (transaction) => transaction.objectStore(table).get(key));
  }

  async change(changes: readonly Change[]): Promise<void> {
    if (changes.length === 0) return;
    const tables = [...new Set(changes.map(({ table }) => table))];
    await this.#transact(tables, 'readwrite', (transaction) => {
      const steps = changes.map(({ table, key, value }) => {
        const store = transaction.objectStore(table);
        return value === undefined ? store.delete(key) : store.put(value, key);
      });
      transaction.commit();
      return Promise.all(steps);
    });
  }

  addOnce(table: string, key: string, value: unknown, isValid = isPresent): Promise<unknown> {
    return this.#transact([table], 'readwrite', async (transaction) => {
      const store = transaction.objectStore(table);
      const present: unknown = await store.get(key);
      if (isValid(present)) return present;
      await store.put(value, key);
      return value;
    });
  }

  async clear(tables: readonly string[]): Promise<void> {
    if (tables.length === 0) return;
    await this.#transact(tables, 'readwrite', (transaction) => {
      const steps = tables.map((table) => transaction.objectStore(table).clear());
      transaction.commit();
      return Promise.all(steps);
    });
  }

  append(table: string, values: readonly unknown[], limit: number): Promise<void> {
    return this.#transact([table], 'readwrite', async (transaction) => {
      const store = transaction.objectStore(table);
      const last = (await Promise.all(values.map((value) => store.add(value)))).at(-1);
      // Keys are consecutive numbers, so the oldest key to keep follows from the newest one.
      if (typeof last === 'number' && last > limit) await store.delete(IDBKeyRange.upperBound(last - limit));
    });
  }

  all(table: string): Promise<readonly unknown[]> {
    return this.#transact([table], 'readonly', (transaction) => transaction.objectStore(table).getAll());
  }

  /**
   * WebKit keeps a page in its back/forward cache together with open transactions, which then block every other page. So they
   * are committed as soon as their last request is sent, end with the page, and have a timeout.
   */
  async #transact<Mode extends 'readonly' | 'readwrite', Result>(
    tables: readonly string[],
    mode: Mode,
    work: (transaction: IDBPTransaction<unknown, string[], Mode>) => Promise<Result>,
  ): Promise<Result> {
    const transaction = this.#database.transaction([...tables], mode);
    let isOver = false;
    const abort = (): void => {
      try {
        if (!isOver) transaction.abort();
      } catch {
        // It is being committed.
      }
    };
    const blocked = unblockedTimeout(timeout, () => isOver).then((): never => {
      throw new Error('The database is blocked');
    });
    // Both also reject when somebody else has reported the failure.
    for (const end of [blocked, transaction.done]) end.catch(() => undefined);
    globalThis.addEventListener?.('pagehide', abort);
    try {
      const [result] = await Promise.race([Promise.all([work(transaction), transaction.done]), blocked]);
      isOver = true;
      return result;
    } finally {
      abort();
      isOver = true;
      globalThis.removeEventListener?.('pagehide', abort);
    }
  }
}
