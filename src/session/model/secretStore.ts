import type { SecureStore } from '../../backend/storage/secureStore';
import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';

type Store = Pick<SecureStore, 'read' | 'write' | 'remove'>;

/**
 * Runs all operations in sequence, so that a sign-out cannot be overtaken by an earlier write. Without storage space,
 * secrets are kept in memory.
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
      await this.#keep(key, value);
      void this.#storeNext();
    });
  }

  remove(key: string): Promise<void> {
    return this.#queue.run(() => {
      this.#homeless.delete(key);
      return this.#store.remove(key);
    });
  }

  /** The session has ended in this tab; the stored secrets may belong to another one. */
  forget(): Promise<void> {
    return this.#queue.run(async () => this.#homeless.clear());
  }

  /** There may be space again, or the failure has passed. Without the access code, stored tokens are useless. */
  #storeNext(): Promise<void> {
    return this.#queue.run(async () => {
      const [next] = this.#homeless;
      if (next && (await this.#keep(...next))) void this.#storeNext();
    });
  }

  /** False if there is no space. */
  async #keep(key: string, value: string): Promise<boolean> {
    try {
      await this.#store.write(key, value);
      this.#homeless.delete(key);
      return true;
    } catch (error) {
      this.#log.exception(`${key} cannot be stored`, error, 'SecretStore');
      this.#homeless.set(key, value);
      // The stored value is outdated and must not return at the next start.
      await this.#store.remove(key).catch(() => undefined);
      return false;
    }
  }
}
