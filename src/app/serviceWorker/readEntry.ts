interface Place {
  readonly database: string;
  readonly table: string;
  readonly key: string;
}

/** An entry of the app's database; undefined if there is none. */
export function readEntry({ database, table, key }: Place): Promise<unknown> {
  return new Promise((resolve) => {
    const opening = indexedDB.open(database);
    // There is no database yet, and creating it is up to the app.
    opening.onupgradeneeded = () => opening.transaction?.abort();
    opening.onerror = () => resolve(undefined);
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
