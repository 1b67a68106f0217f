const key = 'databaseFailure';
const signOutKey = 'databaseSignOut';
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

  /** The user has signed out meanwhile: the session that the database still contains must not return. */
  noteSignOut(): void {
    try {
      localStorage.setItem(signOutKey, 'true');
    } catch {
      // Storage is blocked.
    }
  },

  /** Returns whether the user has signed out meanwhile. */
  end(): boolean {
    try {
      const hasSignedOut = localStorage.getItem(signOutKey) !== null;
      for (const each of [key, signOutKey]) localStorage.removeItem(each);
      return hasSignedOut;
    } catch {
      // Nothing was stored.
      return false;
    }
  },
};
