/** A store backed by a map, which tests can read and fill. */
export const memoryStore = (kept = new Map<string, unknown>()) => ({
  kept,
  read: async <T>(key: string, read: (value: unknown) => T): Promise<T | undefined> => (kept.has(key) ? read(kept.get(key)) : undefined),
  write: async (key: string, value: unknown): Promise<void> => void kept.set(key, value),
  remove: async (key: string): Promise<void> => void kept.delete(key),
});
