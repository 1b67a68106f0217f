import { dedupe } from '../../core/async/dedupe';
import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';
import type { NamedStore } from './namedStores';

interface Parts<Value> {
  readonly store: Pick<NamedStore, 'read' | 'writeAll'>;
  /** Its entry in the store. */
  readonly key: string;
  readonly read: (stored: unknown) => Value;
  /** All entries to write, by their keys. */
  readonly write: (value: Value) => Readonly<Record<string, unknown>>;
  /** Fetches the present answer; what is known may become a part of it. */
  readonly fetch: (known: Value | undefined) => Promise<Value>;
  readonly log: Logger;
}

/** An answer of the broker that is shown again before it is asked for anew: from memory in this run, from the device in the next. */
export class CachedQuery<Value> {
  /** What there is without any wait. */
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

  /** Whoever asks while the answer is under way gets the same one. */
  readonly ask = dedupe(() => this.change(this.#parts.fetch));

  /** Comes after every change that is under way. */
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
