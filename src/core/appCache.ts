/** Caches of the service worker that hold the app itself, one for each version, begin with this. */
export const appCachePrefix = 'app-';

/** Their names; none if the browser has no service workers or blocks storage. */
export const appCaches = async (): Promise<readonly string[]> =>
  ((await globalThis.caches?.keys().catch(() => undefined)) ?? []).filter((name) => name.startsWith(appCachePrefix));
