import Big from 'big.js';
import { Failure } from './failure';

/** Validated access to a request's body or query. Errors name the field. */
export class Fields {
  readonly #values: Readonly<Record<string, unknown>>;

  constructor(values: unknown) {
    if (typeof values !== 'object' || values === null || Array.isArray(values)) throw new Failure(400, 'A JSON object is expected.');
    this.#values = values as Record<string, unknown>;
  }

  has(name: string): boolean {
    return Object.hasOwn(this.#values, name) && this.#values[name] !== null && this.#values[name] !== undefined;
  }

  /** Reads an optional value. */
  maybe<Value>(name: string, read: (name: string) => Value): Value | undefined {
    return this.has(name) ? read.call(this, name) : undefined;
  }

  text(name: string): string {
    return this.#read(name, (value) => (typeof value === 'string' ? value : undefined));
  }

  /** An integer; in a query a string of digits. */
  integer(name: string): number {
    return this.#read(name, (value) => {
      const number = typeof value === 'string' && /^-?\d{1,15}$/.test(value) ? Number(value) : value;
      return typeof number === 'number' && Number.isSafeInteger(number) ? number : undefined;
    });
  }

  /** An integer above 0. */
  count(name: string): number {
    return this.#read(name, (value) => (typeof value === 'number' && Number.isSafeInteger(value) && value > 0 ? value : undefined));
  }

  flag(name: string): boolean {
    return this.#read(name, (value) => (typeof value === 'boolean' ? value : undefined));
  }

  /** A decimal, sent as number or string. */
  decimal(name: string): Big {
    return this.#read(name, (value) => {
      const written = typeof value === 'number' && Number.isFinite(value) ? String(value) : value;
      return typeof written === 'string' && /^-?\d{1,15}(\.\d{1,10})?$/.test(written) ? new Big(written) : undefined;
    });
  }

  record(name: string): Fields {
    return this.#read(name, (value) =>
      typeof value === 'object' && value !== null && !Array.isArray(value) ? new Fields(value) : undefined,
    );
  }

  records(name: string): object[] {
    return this.#read(name, (value) =>
      Array.isArray(value) && value.every((each) => typeof each === 'object' && each !== null) ? value : undefined,
    );
  }

  /** A flat object of strings. */
  texts(name: string): Record<string, string> {
    return this.#read(name, (value) => {
      if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
      const entries = Object.entries(value).filter(([, each]) => each !== null);
      return entries.every(([, each]) => typeof each === 'string') ? (Object.fromEntries(entries) as Record<string, string>) : undefined;
    });
  }

  /** One of the allowed values. */
  oneOf<const Value extends string | number>(name: string, allowed: readonly Value[]): Value {
    return this.#read(name, (value) => allowed.find((each) => each === value || (typeof each === 'number' && String(each) === value)));
  }

  #read<Value>(name: string, read: (value: unknown) => Value | undefined): Value {
    if (!this.has(name)) throw Failure.field(name, 'not_null_restriction', { attribute: name });
    const value = read(this.#values[name]);
    if (value === undefined) throw Failure.field(name, 'invalid_value');
    return value;
  }
}
