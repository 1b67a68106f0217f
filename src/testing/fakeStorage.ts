/** For `localStorage` or `sessionStorage`, which Node.js does not have. */
export const fakeStorage = (entries = new Map<string, string>()): Pick<Storage, 'getItem' | 'setItem' | 'removeItem'> => ({
  getItem: (key) => entries.get(key) ?? null,
  setItem: (key, value) => void entries.set(key, value),
  removeItem: (key) => void entries.delete(key),
});
