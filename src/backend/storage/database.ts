import { deleteDB, type IDBPDatabase, openDB } from 'idb';
import { retry } from '../../core/async/retry';
import { unblockedTimeout } from '../../core/async/unblockedTimeout';
import type { Logger } from '../../core/log/logger';
import { MemoryTables } from './memoryTables';
import { objectStoresOf, storeNames } from './stores';
import type { Change, Tables } from './tables';

const databaseName = 'qrv';
const retryDelay = 200;
const longestOpening = 8_000;
const logTable = 'diagnosticLogs';
const keyedTables = [
  'secure',
  'keys',
  ...storeNames.flatMap((name) => Object.values(objectStoresOf(name)).filter((each) => each !== undefined)),
];

/** Phones cut the connection to the database while they sleep, and report it late or never. */
const isCut = (error: unknown): boolean => error instanceof Error && (error.name === 'UnknownError' || error.name === 'InvalidStateError');

/** The device's database, shared by all tabs. Without one, everything stays in memory. */
export class Database implements Tables {
  readonly #log: Logger;
  #tables: Promise<Tables> | undefined;

  constructor(log: Logger) {
    this.#log = log;
  }

  async get(table: string, key: string): Promise<unknown> {
    return this.#use((tables) => tables.get(table, key));
  }

  async change(changes: readonly Change[]): Promise<void> {
    return this.#use((tables) => tables.change(changes));
  }

  async addOnce(table: string, key: string, value: unknown): Promise<unknown> {
    return this.#use((tables) => tables.addOnce(table, key, value));
  }

  async clear(tables: readonly string[]): Promise<void> {
    return this.#use((all) => all.clear(tables));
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
      return new MemoryTables();
    });
    return this.#tables;
  }

  /** Some browsers never answer, and the app cannot start without an answer. */
  async #openInTime(): Promise<Tables> {
    let isOver = false;
    const opening = this.#openAnyhow().finally(() => {
      isOver = true;
    });
    const tables = await Promise.race([opening, unblockedTimeout(longestOpening, () => isOver)]);
    return tables ?? (isOver ? opening : Promise.reject(new Error('No answer')));
  }

  #openAnyhow(): Promise<Tables> {
    // The first failure may be transient, and deleting the database signs the user out.
    return retry(() => this.#open(), { delays: [retryDelay] }).catch((error: unknown) => {
      this.#log.exception('The database cannot be opened: it is made anew', error, 'Database');
      return deleteDB(databaseName).then(() => this.#open());
    });
  }

  /**
   * Opens the database in its present version. If a table is missing, as after an update that adds a store, it is opened
   * again with the next version: that creates the table and keeps all others.
   */
  async #open(version?: number): Promise<Tables> {
    const forget = (): void => {
      this.#tables = undefined;
    };
    const database = await openDB(databaseName, version, {
      upgrade(present) {
        const missing = keyedTables.filter((table) => !present.objectStoreNames.contains(table));
        for (const table of missing) present.createObjectStore(table);
        if (!present.objectStoreNames.contains(logTable)) present.createObjectStore(logTable, { autoIncrement: true });
      },
      // Another tab upgrades or deletes the database and waits for this connection to close. The next use opens it again.
      blocking() {
        database.close();
        forget();
      },
      terminated: forget,
    });
    if ([...keyedTables, logTable].every((table) => database.objectStoreNames.contains(table))) return new StoredTables(database);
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
    return this.#database.get(table, key);
  }

  async change(changes: readonly Change[]): Promise<void> {
    if (changes.length === 0) return;
    const transaction = this.#database.transaction([...new Set(changes.map(({ table }) => table))], 'readwrite');
    const steps = changes.map(({ table, key, value }) => {
      const store = transaction.objectStore(table);
      return value === undefined ? store.delete(key) : store.put(value, key);
    });
    await Promise.all([...steps, transaction.done]);
  }

  async addOnce(table: string, key: string, value: unknown): Promise<unknown> {
    const transaction = this.#database.transaction(table, 'readwrite');
    const present: unknown = await transaction.store.get(key);
    if (present === undefined) await transaction.store.put(value, key);
    await transaction.done;
    return present ?? value;
  }

  async clear(tables: readonly string[]): Promise<void> {
    const transaction = this.#database.transaction([...tables], 'readwrite');
    await Promise.all([...tables.map((table) => transaction.objectStore(table).clear()), transaction.done]);
  }

  async append(table: string, values: readonly unknown[], limit: number): Promise<void> {
    const transaction = this.#database.transaction(table, 'readwrite');
    const { store } = transaction;
    const last = (await Promise.all(values.map((value) => store.add(value)))).at(-1);
    // Keys are consecutive numbers, so the oldest key to keep follows from the newest one.
    if (typeof last === 'number' && last > limit) await store.delete(IDBKeyRange.upperBound(last - limit));
    await transaction.done;
  }

  all(table: string): Promise<readonly unknown[]> {
    return this.#database.getAll(table);
  }
}
