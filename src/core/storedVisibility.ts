import { storedSession } from './storedSession';

/** Where the app stores whether amounts are shown. The service worker looks there before it shows a message. */
export const storedVisibility = {
  database: storedSession.database,
  table: 'sensitiveinfopersistentcache_v1',
  key: 'SensitiveInfoViewModel',
} as const;
