import { keysOf } from '../../core/keysOf';

const hours = 3_600_000;

interface StoreRules {
  /** Milliseconds after which an entry counts as absent; missing = never. */
  readonly lifetime?: number;
  /** Belongs to the user, not to the device. */
  readonly clearedAtSignOut?: boolean;
}

/** Every named store there is: the database is laid out from this table, and sign-out clears by it, opened or not. */
const storeRules = {
  Settings: {},
  UserStorage: {},
  SensitiveInfoPersistent: {},
  Country: {},
  One_tap: {},
  CandleChart: {},
  MarketWatchListsPersistent: { clearedAtSignOut: true },
  TransactionsPersistent: { clearedAtSignOut: true },
  NewsPersistent: { lifetime: 8 * hours },
  UserInterestPersistent: { lifetime: 8 * hours, clearedAtSignOut: true },
  Chat: { clearedAtSignOut: true },
  AnalyticsStorage: {},
  Texts: {},
  preferences: { clearedAtSignOut: true },
} as const satisfies Readonly<Record<string, StoreRules>>;

export type StoreName = keyof typeof storeRules;

export const storeNames: readonly StoreName[] = keysOf(storeRules);

export const rulesOf = (name: StoreName): StoreRules => storeRules[name];

/** Names of the two object stores behind a named store: the entries, and when each was written. */
export const objectStoresOf = (name: StoreName): { readonly data: string; readonly times: string | undefined } =>
  name === 'preferences'
    ? { data: name, times: undefined }
    : { data: `${name.toLowerCase()}cache_v1`, times: `${name.toLowerCase()}cache_time_v1` };
