import { BehaviorSubject } from 'rxjs';
import type { Logger } from '../../core/log/logger';
import type { NamedStore } from './namedStores';

interface Form<Value> {
  readonly key: string;
  readonly usual: Value;
  readonly read: (stored: unknown) => Value;
  readonly write: (value: Value) => unknown;
}

/**
 * A choice that outlives the page. An unreadable value counts as the default; one that cannot be stored holds until the app
 * closes.
 */
export class StoredValue<Value> {
  readonly current: BehaviorSubject<Value>;
  readonly #form: Form<Value>;
  readonly #store: Pick<NamedStore, 'read' | 'write'>;
  readonly #log: Logger;

  constructor(form: Form<Value>, store: Pick<NamedStore, 'read' | 'write'>, log: Logger) {
    this.#form = form;
    this.#store = store;
    this.#log = log;
    this.current = new BehaviorSubject(form.usual);
  }

  async load(): Promise<void> {
    const { key, read } = this.#form;
    try {
      const value = await this.#store.read(key, read);
      if (value !== undefined) this.current.next(value);
    } catch (error) {
      this.#log.exception(`${key} cannot be read`, error, 'StoredValue');
    }
  }

  async set(value: Value): Promise<void> {
    const { key, write } = this.#form;
    this.current.next(value);
    try {
      await this.#store.write(key, write(value));
    } catch (error) {
      this.#log.exception(`${key} cannot be kept`, error, 'StoredValue');
    }
  }

  dispose(): void {
    this.current.complete();
  }
}
