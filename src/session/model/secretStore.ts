import type { SecureStore } from '../../backend/storage/secureStore';
import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';

type Store = Pick<SecureStore, 'read' | 'write' | 'remove'>;

/**
 * Changes take effect in the order in which they were asked for: a sign-out cannot be overtaken by a write before it.
 * A full phone keeps nobody out: what it has no room for is kept until the app closes.
 */
export class SecretStore {
  readonly #store: Store;
  readonly #log: Logger;
  readonly #homeless = new Map<string, string>();
  readonly #queue = new Sequencer();

  constructor(store: Store, log: Logger) {
    this.#store = store;
    this.#log = log;
  }

  read(key: string): Promise<string | undefined> {
    return this.#queue.run(async () => this.#homeless.get(key) ?? this.#store.read(key));
  }

  write(key: string, value: string): Promise<void> {
    return this.#queue.run(async () => {
      this.#homeless.delete(key);
      try {
        await this.#store.write(key, value);
      } catch (error) {
        this.#log.exception(`${key} cannot be stored`, error, 'SecretStore');
        this.#homeless.set(key, value);
        // What stands there is out of date, and must not come back with the next start.
        await this.#store.remove(key).catch(() => undefined);
      }
    });
  }

  remove(key: string): Promise<void> {
    return this.#queue.run(() => {
      this.#homeless.delete(key);
      return this.#store.remove(key);
    });
  }

  /** The session has ended here; what is stored may be another tab's by now. */
  forget(): Promise<void> {
    return this.#queue.run(async () => this.#homeless.clear());
  }
}
