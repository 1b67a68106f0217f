export interface Change {
  readonly table: string;
  readonly key: string;
  /** Undefined deletes the entry. */
  readonly value?: unknown;
}

/** Operations that the stores need from a database. */
export interface Tables {
  get(table: string, key: string): Promise<unknown>;
  /** Atomic. */
  change(changes: readonly Change[]): Promise<void>;
  /** Adds the value unless there is one. Resolves with the stored value. */
  addOnce(table: string, key: string, value: unknown): Promise<unknown>;
  clear(tables: readonly string[]): Promise<void>;
  /** For numbered tables: appends, and deletes the oldest entries beyond the limit. */
  append(table: string, values: readonly unknown[], limit: number): Promise<void>;
  all(table: string): Promise<readonly unknown[]>;
}
