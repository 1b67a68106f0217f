import { keysOf } from '../../core/keysOf';

const hours = 3_600_000;

interface StoreRules {
  /** Milliseconds after which an entry expires; never if missing. */
  readonly lifetime?: number;
  /** Belongs to the user, not to the device. */
  readonly clearedAtSignOut?: boolean;
}

/** All named stores. The database creates its tables from this list, and sign-out clears by it. To add a store, add a line. */
const storeRules = {
  Settings: {},
  UserStorage: {},
  SensitiveInfoPersistent: {},
  Country: {},
  CandleChart: {},
  MarketWatchListsPersistent: { clearedAtSignOut: true },
  TransactionsPersistent: { clearedAtSignOut: true },
  NewsPersistent: { lifetime: 8 * hours },
  UserInterestPersistent: { lifetime: 8 * hours, clearedAtSignOut: true },
  Chat: { clearedAtSignOut: true },
  AnalyticsStorage: {},
  Texts: {},
  preferences: { clearedAtSignOut: true },
  Journals: {},
} as const satisfies Readonly<Record<string, StoreRules>>;

export type StoreName = keyof typeof storeRules;

export const storeNames: readonly StoreName[] = keysOf(storeRules);

export const rulesOf = (name: StoreName): StoreRules => storeRules[name];

/** Object stores behind a named store: one for the entries, one for the time of each write. */
export const objectStoresOf = (name: StoreName): { readonly data: string; readonly times: string | undefined } =>
  name === 'preferences'
    ? { data: name, times: undefined }
    : { data: `${name.toLowerCase()}cache_v1`, times: `${name.toLowerCase()}cache_time_v1` };
