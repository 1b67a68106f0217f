export interface Change {
  readonly table: string;
  readonly key: string;
  /** Undefined deletes the entry. */
  readonly value?: unknown;
}

export type IsValid = (present: unknown) => boolean;

export const isPresent: IsValid = (present) => present !== undefined;

/** Operations that the stores need from a database. */
export interface Tables {
  get(table: string, key: string): Promise<unknown>;
  /** Atomic. */
  change(changes: readonly Change[]): Promise<void>;
  /** Stores the value unless there is one that is valid. Resolves with the stored value. */
  addOnce(table: string, key: string, value: unknown, isValid?: IsValid): Promise<unknown>;
  clear(tables: readonly string[]): Promise<void>;
  /** For numbered tables: appends, and deletes the oldest entries beyond the limit. */
  append(table: string, values: readonly unknown[], limit: number): Promise<void>;
  all(table: string): Promise<readonly unknown[]>;
}
