/** A store on a device that is a map: what tests put in or look at is `kept`. */
export const memoryStore = (kept = new Map<string, unknown>()) => ({
  kept,
  read: async <T>(key: string, read: (value: unknown) => T): Promise<T | undefined> => (kept.has(key) ? read(kept.get(key)) : undefined),
  write: async (key: string, value: unknown): Promise<void> => void kept.set(key, value),
  remove: async (key: string): Promise<void> => void kept.delete(key),
});
