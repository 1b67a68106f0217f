import { accountTypes, type TradingAccount } from '../../accounts/model/account';
import type { NamedStore } from '../../backend/storage/namedStores';
import { optional, required } from '../../core/wire/json';

/** What the requests of the first page need to know. */
export interface HomeAccount extends Pick<TradingAccount, 'id' | 'number' | 'serverId' | 'group' | 'type'> {
  readonly countryId: number;
}

const key = 'homeAccount';

function readHomeAccount(value: unknown): HomeAccount {
  const map = required(value, 'map', key);
  const text = (name: string): string => required(map[name], 'string', name);
  return {
    id: text('id'),
    number: text('number'),
    serverId: text('serverId'),
    group: text('group'),
    type: accountTypes[optional(map.type, 'int', 'type') ?? -1],
    countryId: required(map.countryId, 'int', 'countryId'),
  };
}

/** The account of the last start. With it the requests of the first page need not wait for each other. */
export const lastHomeAccount = {
  read: (preferences: Pick<NamedStore, 'read'>): Promise<HomeAccount | undefined> =>
    preferences.read(key, readHomeAccount).catch(() => undefined),
  write: (preferences: Pick<NamedStore, 'write'>, account: HomeAccount): Promise<void> =>
    preferences.write(key, { ...account, type: account.type && accountTypes.indexOf(account.type) }),
};
