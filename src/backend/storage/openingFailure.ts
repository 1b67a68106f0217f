const key = 'databaseFailure';
const hour = 3_600_000;

/** Since when no start of the app could open the database. Most failures pass, for example when there is space again. */
export const openingFailure = {
  isLasting(): boolean {
    try {
      const since = Number(localStorage.getItem(key) ?? Date.now());
      localStorage.setItem(key, String(since));
      return Date.now() - since > hour;
    } catch {
      // Storage is blocked.
      return false;
    }
  },

  end(): void {
    try {
      localStorage.removeItem(key);
    } catch {
      // Nothing was stored.
    }
  },
};
