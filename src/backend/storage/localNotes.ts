/** A few bytes that outlive the page also where the database fails or is full. They are not encrypted. */
export const localNotes = {
  read(key: string): string | undefined {
    try {
      return localStorage.getItem(key) ?? undefined;
    } catch {
      // Storage is blocked.
      return undefined;
    }
  },

  /** `undefined` deletes the note. */
  write(key: string, text: string | undefined): void {
    try {
      if (text === undefined) localStorage.removeItem(key);
      else localStorage.setItem(key, text);
    } catch {
      // Storage is blocked.
    }
  },
};
