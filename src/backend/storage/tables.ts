export interface Change {
  readonly table: string;
  readonly key: string;
  /** Missing = the entry is deleted. */
  readonly value?: unknown;
}

/** What the stores need of a database. */
export interface Tables {
  get(table: string, key: string): Promise<unknown>;
  /** All of it or nothing. */
  change(changes: readonly Change[]): Promise<void>;
  /** Keeps what is there, else adds the value; gives what is there then. */
  addOnce(table: string, key: string, value: unknown): Promise<unknown>;
  clear(tables: readonly string[]): Promise<void>;
  /** For numbered tables: adds at the end, the oldest entries beyond the limit go. */
  append(table: string, values: readonly unknown[], limit: number): Promise<void>;
  all(table: string): Promise<readonly unknown[]>;
}
