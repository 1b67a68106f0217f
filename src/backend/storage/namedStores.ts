import type { Logger } from '../../core/log/logger';
import { objectStoresOf, rulesOf, type StoreName, storeNames } from './stores';
import type { Change, Tables } from './tables';

/** Small values and cached responses that outlive the page, grouped into stores. */
export class NamedStores {
  readonly #tables: Tables;
  readonly #log: Logger;

  constructor(tables: Tables, log: Logger) {
    this.#tables = tables;
    this.#log = log;
  }

  open(name: StoreName): NamedStore {
    return new NamedStore(name, this.#tables, this.#log);
  }

  /** Clears every store that belongs to the user, also those that were not opened since the start. */
  clearForSignOut(): Promise<void> {
    const cleared = storeNames.filter((name) => rulesOf(name).clearedAtSignOut);
    return this.#tables.clear(cleared.flatMap(tablesOf));
  }
}

const tablesOf = (name: StoreName): string[] => Object.values(objectStoresOf(name)).filter((table) => table !== undefined);

export class NamedStore {
  readonly #name: StoreName;
  readonly #tables: Tables;
  readonly #log: Logger;

  constructor(name: StoreName, tables: Tables, log: Logger) {
    this.#name = name;
    this.#tables = tables;
    this.#log = log;
  }

  /** Undefined if the entry is missing, expired or unreadable. */
  async read<T>(key: string, read: (value: unknown) => T): Promise<T | undefined> {
    if (!(await this.#isValid(key))) return undefined;
    const value = await this.#tables.get(objectStoresOf(this.#name).data, key);
    if (value === undefined) return undefined;
    try {
      return read(value);
    } catch (error) {
      this.#log.exception('An entry is unreadable and is deleted', error, this.#name);
      await this.remove(key);
      return undefined;
    }
  }

  /** A failed write rejects and changes nothing. */
  write(key: string, value: unknown): Promise<void> {
    return this.writeAll({ [key]: value });
  }

  /** Writes all entries or none. */
  writeAll(entries: Readonly<Record<string, unknown>>): Promise<void> {
    const { data, times } = objectStoresOf(this.#name);
    const now = new Date().toISOString();
    const changes = Object.entries(entries).flatMap(([key, value]): Change[] => [
      { table: data, key, value },
      ...(times === undefined || rulesOf(this.#name).lifetime === undefined ? [] : [{ table: times, key, value: now }]),
    ]);
    return this.#tables.change(changes);
  }

  /** Stores `value` if there is no text yet. All tabs get the same result. */
  readOrMake(key: string, value: string): Promise<unknown> {
    return this.#tables.addOnce(objectStoresOf(this.#name).data, key, value, (present) => typeof present === 'string');
  }

  remove(key: string): Promise<void> {
    return this.#tables.change(tablesOf(this.#name).map((table) => ({ table, key })));
  }

  async #isValid(key: string): Promise<boolean> {
    const { lifetime } = rulesOf(this.#name);
    const { times } = objectStoresOf(this.#name);
    if (lifetime === undefined || times === undefined) return true;
    const written = await this.#tables.get(times, key);
    const age = typeof written === 'string' ? Date.now() - Date.parse(written) : Number.NaN;
    if (age <= lifetime) return true;
    if (written !== undefined) await this.#tables.change([{ table: times, key }]);
    return false;
  }
}
