import { BehaviorSubject } from 'rxjs';
import type { NamedStore } from '../../backend/storage/namedStores';
import { required, requiredList } from '../../core/json';
import type { Logger } from '../../core/logger';

const key = 'one_tap';

/** The accounts for which the client has switched one-tap trading on. A wish that is kept: by itself it never sends an order. */
export class OneTap {
  readonly accountIds = new BehaviorSubject<ReadonlySet<string>>(new Set());
  readonly #store: Pick<NamedStore, 'read' | 'write'>;
  readonly #log: Logger;

  constructor(store: Pick<NamedStore, 'read' | 'write'>, log: Logger) {
    this.#store = store;
    this.#log = log;
  }

  /** What cannot be read counts as nothing switched on. */
  async load(): Promise<void> {
    try {
      const ids = await this.#store.read(key, (value) => requiredList(value, (id) => required(id, 'string', key)));
      if (ids) this.accountIds.next(new Set(ids));
    } catch (error) {
      this.#log.exception('One-tap accounts cannot be read', error, 'OneTap');
    }
  }

  async switch(accountId: string, isOn: boolean): Promise<void> {
    const ids = new Set(this.accountIds.value);
    if (isOn) ids.add(accountId);
    else ids.delete(accountId);
    await this.#store.write(key, [...ids]);
    this.accountIds.next(ids);
  }

  dispose(): void {
    this.accountIds.complete();
  }
}
