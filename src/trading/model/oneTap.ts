import type { NamedStore } from '../../backend/storage/namedStores';
import { StoredValue } from '../../backend/storage/storedValue';
import type { Logger } from '../../core/log/logger';
import { required, requiredList } from '../../core/wire/json';

const key = 'one_tap';

/** Accounts for which the user has switched on one-tap trading. Only the setting is stored; it never sends an order by itself. */
export class OneTap extends StoredValue<ReadonlySet<string>> {
  constructor(store: Pick<NamedStore, 'read' | 'write'>, log: Logger) {
    const read = (stored: unknown): ReadonlySet<string> => new Set(requiredList(stored, (id) => required(id, 'string', key)));
    super({ key, usual: new Set(), read, write: (ids) => [...ids] }, store, log);
  }

  switch(accountId: string, isOn: boolean): Promise<void> {
    const others = [...this.current.value].filter((id) => id !== accountId);
    return this.set(new Set(isOn ? [...others, accountId] : others));
  }
}
