import type { SecureStore } from '../../backend/storage/secureStore';

type Store = Pick<SecureStore, 'read' | 'write' | 'remove'>;

/** Changes take effect in the order in which they were asked for: a sign-out cannot be overtaken by a write before it. */
export class SecretStore {
  readonly #store: Store;
  #last: Promise<unknown> = Promise.resolve();

  constructor(store: Store) {
    this.#store = store;
  }

  read(key: string): Promise<string | undefined> {
    return this.#inTurn(() => this.#store.read(key));
  }

  write(key: string, value: string): Promise<void> {
    return this.#inTurn(() => this.#store.write(key, value));
  }

  remove(key: string): Promise<void> {
    return this.#inTurn(() => this.#store.remove(key));
  }

  #inTurn<Result>(run: () => Promise<Result>): Promise<Result> {
    const result = this.#last.then(run);
    this.#last = result.catch(() => undefined);
    return result;
  }
}
