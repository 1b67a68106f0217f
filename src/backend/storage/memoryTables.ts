import { type Change, isPresent, type Tables } from './tables';

/** Replaces the database where the browser provides none. Everything is lost with the page. */
export class MemoryTables implements Tables {
  readonly #tables = new Map<string, Map<string, unknown>>();
  readonly #lists = new Map<string, readonly unknown[]>();
  readonly #cleared = new Set<string>();
  readonly #changes = new Map<string, Change>();

  /** Repeats in a database that is back what has changed here meanwhile. */
  async moveTo(tables: Tables): Promise<void> {
    await tables.clear([...this.#cleared]);
    await tables.change([...this.#changes.values()]);
  }

  async get(table: string, key: string): Promise<unknown> {
    return this.#table(table).get(key);
  }

  async change(changes: readonly Change[]): Promise<void> {
    for (const change of changes) {
      const { table, key, value } = change;
      this.#changes.set(`${table} ${key}`, change);
      if (value === undefined) this.#table(table).delete(key);
      else this.#table(table).set(key, structuredClone(value));
    }
  }

  async addOnce(table: string, key: string, value: unknown, isValid = isPresent): Promise<unknown> {
    const present = this.#table(table).get(key);
    if (isValid(present)) return present;
    await this.change([{ table, key, value }]);
    return value;
  }

  async clear(tables: readonly string[]): Promise<void> {
    for (const table of tables) {
      this.#cleared.add(table);
      this.#tables.delete(table);
    }
    for (const [entry, { table }] of this.#changes) if (tables.includes(table)) this.#changes.delete(entry);
  }

  async append(table: string, values: readonly unknown[], limit: number): Promise<void> {
    this.#lists.set(table, [...(this.#lists.get(table) ?? []), ...values].slice(-limit));
  }

  async all(table: string): Promise<readonly unknown[]> {
    return this.#lists.get(table) ?? [];
  }

  #table(name: string): Map<string, unknown> {
    let table = this.#tables.get(name);
    if (!table) {
      table = new Map();
      this.#tables.set(name, table);
    }
    return table;
  }
}
