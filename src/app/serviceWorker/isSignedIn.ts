import { storedSession } from '../../core/storedSession';

/** Whether this device has stored tokens. */
export function isSignedIn(): Promise<boolean> {
  const { database, table, key } = storedSession;
  return new Promise((resolve) => {
    const opening = indexedDB.open(database);
    // There is no database yet, and creating it is up to the app.
    opening.onupgradeneeded = () => opening.transaction?.abort();
    opening.onerror = () => resolve(false);
    opening.onsuccess = () => {
      const opened = opening.result;
      try {
        const search = opened.transaction(table).objectStore(table).count(key);
        search.onsuccess = () => resolve(search.result > 0);
        search.onerror = () => resolve(false);
      } catch {
        resolve(false);
      } finally {
        opened.close();
      }
    };
  });
}
