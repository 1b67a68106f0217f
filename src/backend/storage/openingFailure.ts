import { localNotes } from './localNotes';

const key = 'databaseFailure';
const signOutKey = 'databaseSignOut';
const hour = 3_600_000;

/** Since when no start of the app could open the database. Most failures pass, for example when there is space again. */
export const openingFailure = {
  isLasting(): boolean {
    const since = Number(localNotes.read(key) ?? Date.now());
    localNotes.write(key, String(since));
    return Date.now() - since > hour;
  },

  /** The user has signed out meanwhile: the session that the database still contains must not return. */
  noteSignOut: (): void => localNotes.write(signOutKey, 'true'),

  /** Returns whether the user has signed out meanwhile. */
  end(): boolean {
    const hasSignedOut = localNotes.read(signOutKey) !== undefined;
    for (const each of [key, signOutKey]) localNotes.write(each, undefined);
    return hasSignedOut;
  },
};
