import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';
import { required, requiredList } from '../../core/wire/json';
import type { NamedStore } from './namedStores';

interface JournalRules<Entry> {
  readonly key: string;
  readonly readEntry: (value: unknown) => Entry;
  /** All other entries are dropped. */
  readonly isRemembered: (entry: Entry) => boolean;
  /** What the next session of the same user finds of an entry. Undefined drops it. */
  readonly atSignOut: (entry: Entry) => Entry | undefined;
}

export interface JournalParts {
  /** Not cleared at sign-out: a session may end while a request is open, and the page may be reloaded then. */
  readonly store: Pick<NamedStore, 'read' | 'write'>;
  readonly userId: string | undefined;
  readonly log: Logger;
}

interface Stored<Entry> {
  readonly userId: unknown;
  readonly entries: readonly Entry[];
}

/** What the user has sent, on the device: the next page finds there what a closed or reloaded one has left open. */
export class Journal<Entry extends { readonly id: string }> {
  readonly #rules: JournalRules<Entry>;
  readonly #parts: JournalParts;
  readonly #writes = new Sequencer();
  #claimed: Promise<void> | undefined;
  #entries: readonly Entry[] = [];
  #isStored = true;
  #isOver = false;
  /** Another user has signed in, in another tab. */
  #isForeign = false;

  constructor(rules: JournalRules<Entry>, parts: JournalParts) {
    this.#rules = rules;
    this.#parts = parts;
  }

  async read(): Promise<readonly Entry[]> {
    this.#claimed ??= this.#claim();
    await this.#claimed;
    const stored = await this.#load();
    if (stored) this.#isForeign = stored.userId !== this.#parts.userId;
    if (stored && !this.#isForeign) this.#entries = stored.entries;
    return this.#entries.filter(this.#rules.isRemembered);
  }

  /** Adds an entry, or replaces the one with its id. */
  write(entry: Entry): Promise<void> {
    return this.#writes.run(async () => {
      // Another tab may have written since.
      const others = (await this.read()).filter(({ id }) => id !== entry.id);
      if (!this.#isOver) await this.#keep([...others, entry]);
    });
  }

  dispose(): void {
    this.#isOver = true;
    void this.#writes.run(async () => this.#keep((await this.read()).flatMap((entry) => this.#rules.atSignOut(entry) ?? [])));
  }

  /** Drops what another user has left open. Writes also without that, so that their sleeping tabs notice it. */
  async #claim(): Promise<void> {
    if ((await this.#load())?.userId !== this.#parts.userId) await this.#keep([]);
  }

  async #load(): Promise<Stored<Entry> | undefined> {
    const { key, readEntry } = this.#rules;
    const read = (value: unknown): Stored<Entry> => {
      const { userId, entries } = required(JSON.parse(required(value, 'string')), 'map');
      return { userId, entries: requiredList(entries, readEntry) };
    };
    return this.#use(() => this.#parts.store.read(key, read));
  }

  async #keep(entries: readonly Entry[]): Promise<void> {
    if (this.#isForeign) return;
    this.#entries = entries.filter(this.#rules.isRemembered);
    const stored: Stored<Entry> = { userId: this.#parts.userId, entries: this.#entries };
    await this.#use(() => this.#parts.store.write(this.#rules.key, JSON.stringify(stored)));
  }

  /** Without storage, or on a full device, the entries stay in memory. */
  async #use<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (!this.#isStored) return undefined;
    try {
      return await work();
    } catch (error) {
      this.#isStored = false;
      this.#parts.log.exception(`${this.#rules.key} are not stored`, error, 'Journal');
      return undefined;
    }
  }
}
