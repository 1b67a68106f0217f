import { objectStoresOf } from './stores';

// Entries that the service worker reads, too.

const database = 'qrv';

/** Where the stored tokens are. The service worker looks there whether a user is signed in. */
export const storedSession = { database, table: 'secure', key: 'secureStorageTokensKey' } as const;

/** Where the app stores whether amounts are shown. The service worker looks there before it shows a message. */
export const storedVisibility = { database, table: objectStoresOf('SensitiveInfoPersistent').data, key: 'SensitiveInfoViewModel' } as const;

/** Where the app stores the language that the user has chosen. The service worker caches its texts. */
export const storedLanguage = { database, table: objectStoresOf('Settings').data, key: 'language' } as const;

/** Where the app stores how it has subscribed to push messages. The service worker needs it to renew the subscription. */
export const storedSubscription = { database, table: objectStoresOf('Settings').data, key: 'push_subscription' } as const;

export interface StoredSubscription {
  /** Where the push service takes registrations. */
  readonly url: string;
  readonly publicKey: string;
  readonly transport: string;
  readonly serialNumber: string;
}
