import { type Change, isPresent, type Tables } from './tables';

const idOf = (table: string, key: string): string => `${table} ${key}`;

/** Replaces the database where the browser provides none. Everything is lost with the page. */
export class MemoryTables implements Tables {
  readonly #lists = new Map<string, readonly unknown[]>();
  readonly #cleared = new Set<string>();
  readonly #changes = new Map<string, Change>();
  readonly #earlier: Tables['get'];

  /** `earlier` finds what was stored before. */
  constructor(earlier: Tables['get'] = async () => undefined) {
    this.#earlier = earlier;
  }

  /** Repeats in a database that is back what has changed here meanwhile. */
  async moveTo(tables: Tables): Promise<void> {
    await tables.clear([...this.#cleared]);
    await tables.change([...this.#changes.values()]);
  }

  async get(table: string, key: string): Promise<unknown> {
    const change = this.#changes.get(idOf(table, key));
    return change || this.#cleared.has(table) ? change?.value : this.#earlier(table, key);
  }

  async change(changes: readonly Change[]): Promise<void> {
    for (const { table, key, value } of changes) this.#changes.set(idOf(table, key), { table, key, value: structuredClone(value) });
  }

  async addOnce(table: string, key: string, value: unknown, isValid = isPresent): Promise<unknown> {
    const stored = await this.get(table, key);
    // Another call may have added it meanwhile.
    const present = this.#changes.get(idOf(table, key))?.value ?? stored;
    if (isValid(present)) return present;
    await this.change([{ table, key, value }]);
    return value;
  }

  async clear(tables: readonly string[]): Promise<void> {
    for (const table of tables) this.#cleared.add(table);
    for (const [entry, { table }] of this.#changes) if (tables.includes(table)) this.#changes.delete(entry);
  }

  async append(table: string, values: readonly unknown[], limit: number): Promise<void> {
    this.#lists.set(table, [...(this.#lists.get(table) ?? []), ...values].slice(-limit));
  }

  async all(table: string): Promise<readonly unknown[]> {
    return this.#lists.get(table) ?? [];
  }
}
