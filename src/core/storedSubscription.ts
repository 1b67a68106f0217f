import { storedSession } from './storedSession';

/** Where the app stores how it has subscribed to push messages. The service worker needs it to renew the subscription. */
export const storedSubscription = { database: storedSession.database, table: 'settingscache_v1', key: 'push_subscription' } as const;

export interface StoredSubscription {
  /** Where the push service takes registrations. */
  readonly url: string;
  readonly publicKey: string;
  readonly transport: string;
  readonly serialNumber: string;
}
