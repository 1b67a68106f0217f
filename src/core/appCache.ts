/** Caches of the service worker that hold the app itself, one for each version, begin with this. */
export const appCachePrefix = 'app-';
