import type { Page } from 'playwright-core';

/** Everything that the app stores in the browser, as one text: all stores with their keys, bytes decoded as letters. */
export function readDevice(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const settled = <T>(request: IDBRequest<T>): Promise<T> =>
      new Promise((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const plain = (_: string, value: unknown): unknown => {
      if (value instanceof ArrayBuffer) return new TextDecoder('latin1').decode(value);
      return ArrayBuffer.isView(value) ? new TextDecoder('latin1').decode(value) : value;
    };
    const found: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie];
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await settled(indexedDB.open(name));
      for (const table of database.objectStoreNames) {
        const store = database.transaction(table).objectStore(table);
        found.push(table, await Promise.all([settled(store.getAllKeys()), settled(store.getAll())]));
      }
      database.close();
    }
    for (const name of 'caches' in window ? await caches.keys() : []) {
      const cache = await caches.open(name);
      for (const { url } of await cache.keys()) {
        const answer = /\.(js|css|woff2|svg|png)$/.test(url) ? undefined : await cache.match(url);
        found.push(url, await answer?.text());
      }
    }
    return JSON.stringify(found, plain);
  });
}

/** The secrets of the session, as far as any script of the page can decrypt them. */
export function readSecrets(page: Page): Promise<readonly string[]> {
  return page.evaluate(async () => {
    const settled = <T>(request: IDBRequest<T>): Promise<T> =>
      new Promise((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const database = await settled(indexedDB.open('qrv'));
    const table = (name: string): IDBObjectStore => database.transaction(name).objectStore(name);
    const key: CryptoKey = await settled(table('keys').get('device'));
    const names = (await settled(table('secure').getAllKeys())).map(String);
    return Promise.all(
      names.map(async (name) => {
        const { iv, data } = await settled(table('secure').get(name));
        const additionalData = new TextEncoder().encode(name);
        return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv, additionalData }, key, data));
      }),
    );
  });
}
