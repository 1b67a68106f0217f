import { dedupe } from '../../core/async/dedupe';
import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';
import type { NamedStore } from './namedStores';

interface Parts<Value> {
  readonly store: Pick<NamedStore, 'read' | 'writeAll'>;
  readonly key: string;
  readonly read: (stored: unknown) => Value;
  /** All entries to write, by key. */
  readonly write: (value: Value) => Readonly<Record<string, unknown>>;
  /** Fetches the current value. The known one can be merged into it. */
  readonly fetch: (known: Value | undefined) => Promise<Value>;
  readonly log: Logger;
}

/** A response that is shown from the cache while it is fetched again: from memory, after a restart from the device. */
export class CachedQuery<Value> {
  /** The value in memory, if there is one. */
  known: Value | undefined;
  readonly #parts: Parts<Value>;
  readonly #queue = new Sequencer();

  constructor(parts: Parts<Value>) {
    this.#parts = parts;
  }

  readonly find = async (): Promise<Value | undefined> => {
    const { store, key, read, log } = this.#parts;
    if (this.known !== undefined) return this.known;
    try {
      const kept = await store.read(key, read);
      this.known ??= kept;
    } catch (error) {
      log.exception(`${key} cannot be read`, error, 'KeptAnswer');
    }
    return this.known;
  };

  /** Concurrent callers share one request. */
  readonly ask = dedupe(() => this.change(this.#parts.fetch));

  /** Runs after all earlier changes. */
  change(load: (known: Value | undefined) => Promise<Value>): Promise<Value> {
    return this.#queue.run(async () => this.#keep(await load(await this.find())));
  }

  #keep(value: Value): Value {
    const { store, key, write, log } = this.#parts;
    this.known = value;
    store.writeAll(write(value)).catch((error: unknown) => log.exception(`${key} cannot be kept`, error, 'KeptAnswer'));
    return value;
  }
}
