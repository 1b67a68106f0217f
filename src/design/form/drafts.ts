/** A draft that was not touched for so long (ms) is no longer wanted. */
const lifetime = 30 * 60_000;
const storageKey = 'drafts';
const ownerKey = 'draftsOwner';

interface Entry {
  readonly value: unknown;
  readonly savedAt: number;
}

type Entries = Readonly<Record<string, Entry>>;

const isFresh = ({ savedAt }: Entry): boolean => Math.abs(Date.now() - savedAt) < lifetime;

function load(): Entries {
  try {
    const entries = JSON.parse(sessionStorage.getItem(storageKey) ?? '{}') as Entries;
    return Object.fromEntries(Object.entries(entries).filter(([, entry]) => isFresh(entry)));
  } catch {
    return {};
  }
}

function save(entries: Entries): void {
  try {
    if (Object.keys(entries).length > 0) sessionStorage.setItem(storageKey, JSON.stringify(entries));
    else sessionStorage.removeItem(storageKey);
  } catch {
    // Without storage the form still works, and only a reload loses what was typed.
  }
}

const keyOf = (name: string, path: string): string => `${path} ${name}`;

/**
 * What the user has typed and not submitted yet, for this tab only: it survives a reload and a visit to another page.
 * Never put passwords, codes, card data or pictures in here. The path of the page tells the drafts of several accounts apart.
 */
export const drafts = {
  read(name: string, path = location.pathname): unknown {
    return load()[keyOf(name, path)]?.value;
  },
  write(name: string, value: unknown, path = location.pathname): void {
    save({ ...load(), [keyOf(name, path)]: { value, savedAt: Date.now() } });
  },
  clear(name: string, path = location.pathname): void {
    const { [keyOf(name, path)]: _, ...others } = load();
    save(others);
  },
  clearPage(path: string): void {
    const entries = Object.entries(load());
    save(Object.fromEntries(entries.filter(([key]) => !key.startsWith(`${path} `))));
  },
  /**
   * Drops the drafts of anybody but this user. The user of a tab may have changed without a sign-out there: the phone had put
   * the tab to sleep.
   */
  claim(userId = ''): void {
    try {
      if (sessionStorage.getItem(ownerKey) === userId) return;
      drafts.clearAll();
      sessionStorage.setItem(ownerKey, userId);
    } catch {
      // Without storage there are no drafts.
    }
  },
  clearAll(): void {
    save({});
  },
};
