import { BehaviorSubject } from 'rxjs';
import { dedupe } from '../../core/async/dedupe';
import { Sequencer } from '../../core/async/sequencer';
import { mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { CustomState, type StateChange } from '../../core/state/customState';
import { loggedTask } from '../../core/state/loggedTask';
import type { Query } from '../../core/state/useQuery';
import type { NamedStore } from './namedStores';

interface Parts<Value> {
  /** Fetches the current value. The known one can be merged into it. */
  readonly fetch: (known: Value | undefined) => Promise<Value>;
  /** Keeps the value on the device; otherwise it stays in memory. */
  readonly device?: {
    readonly store: Pick<NamedStore, 'read' | 'writeAll'>;
    readonly key: string;
    readonly read: (stored: unknown) => Value;
    /** All entries to write, by key. */
    readonly write: (value: Value) => Readonly<Record<string, unknown>>;
  };
  /** Tag and name of the event that the log shows for each load. */
  readonly tag: string;
  readonly event: string;
  readonly log: Logger;
}

/** Data of the broker that is shown from the cache while it is fetched again. Pages show it with `useQuery`. */
export class CachedQuery<Value> implements Query<Value> {
  readonly states = new BehaviorSubject(CustomState.initial<Value>({ isLoading: true }));
  readonly #parts: Parts<Value>;
  readonly #queue = new Sequencer();

  constructor(parts: Parts<Value>) {
    this.#parts = parts;
  }

  /** The value in memory, if there is one. */
  get known(): Value | undefined {
    return this.states.value.data;
  }

  /** The value in memory, after a restart that of the device. */
  readonly find = async (): Promise<Value | undefined> => {
    const { device, log } = this.#parts;
    if (this.known !== undefined || !device) return this.known;
    try {
      const kept = await device.store.read(device.key, device.read);
      if (this.known === undefined && kept !== undefined) this.#show(kept);
    } catch (error) {
      log.exception(`${device.key} cannot be read`, error, 'KeptAnswer');
    }
    return this.known;
  };

  /** Shows the cached value, then the current one. A failure is only shown if nothing else is. */
  readonly load = dedupe(async (): Promise<void> => {
    const { log, tag, event } = this.#parts;
    if (this.known === undefined) this.#change({ isLoading: true });
    try {
      await loggedTask({ log, tag, event }, async () => {
        await this.find();
        await this.ask();
      });
    } catch (error) {
      if (this.known === undefined) this.#change({ isLoading: false, error: mapErrorToFailure(error) });
    }
  });

  /** Fetches the current value. Concurrent callers share one request. */
  readonly ask = dedupe(() => this.change(this.#parts.fetch));

  /** After a change: a request that is already running may bring the value from before it. After a failure the value stays. */
  readonly reload = async (): Promise<void> => {
    const { fetch, log, tag, event } = this.#parts;
    await loggedTask({ log, tag, event }, () => this.change(fetch)).catch(() => undefined);
  };

  /** Like `ask`, for a user who wants the current value: a failure is shown although the known value stays. */
  readonly refresh = async (): Promise<void> => {
    await this.ask().catch((error: unknown) => this.#change({ isLoading: false, error: mapErrorToFailure(error) }));
  };

  /** Runs after all earlier changes. */
  change(load: (known: Value | undefined) => Promise<Value>): Promise<Value> {
    return this.#queue.run(async () => {
      const value = await load(await this.find());
      this.#show(value);
      this.#keep(value);
      return value;
    });
  }

  #show(data: Value): void {
    this.#change({ isLoading: false, data });
  }

  #change(change: StateChange<Value>): void {
    this.states.next(this.states.value.copyWith(change));
  }

  #keep(value: Value): void {
    const { device, log } = this.#parts;
    device?.store
      .writeAll(device.write(value))
      .catch((error: unknown) => log.exception(`${device.key} cannot be kept`, error, 'KeptAnswer'));
  }
}
