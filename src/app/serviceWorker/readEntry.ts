import { retry } from '../../core/async/retry';

interface Place {
  readonly database: string;
  readonly table: string;
  readonly key: string;
}

/** Milliseconds. A phone that wakes up may open its database only some seconds later. */
const delays = [250, 500, 1_000, 2_000, 4_000];

/** An entry of the app's database; undefined if there is none. */
export const readEntry = (place: Place): Promise<unknown> => retry(() => readOnce(place), { delays }).catch(() => undefined);

/** Rejects if the database cannot be opened. */
function readOnce({ database, table, key }: Place): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(database);
    opening.onupgradeneeded = () => {
      // There is no database yet, and creating it is up to the app.
      resolve(undefined);
      opening.transaction?.abort();
    };
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const opened = opening.result;
      try {
        const search = opened.transaction(table).objectStore(table).get(key);
        search.onsuccess = () => resolve(search.result);
        search.onerror = () => resolve(undefined);
      } catch {
        resolve(undefined);
      } finally {
        opened.close();
      }
    };
  });
}
