import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';
import { required, requiredList } from '../../core/wire/json';
import type { NamedStore } from './namedStores';

interface JournalRules<Entry> {
  readonly key: string;
  readonly readEntry: (value: unknown) => Entry;
  /** All other entries are dropped. */
  readonly isRemembered: (entry: Entry) => boolean;
}

export interface JournalParts {
  readonly store: Pick<NamedStore, 'read' | 'write'>;
  readonly userId: string | undefined;
  readonly log: Logger;
}

interface Session {
  readonly userId: string;
  readonly entries: readonly unknown[];
}

/** Last entries by key. Signing out clears the storage, but the same user may sign in again while a request is open. */
const lastSessions = new Map<string, Session>();

/** What the user has sent, on the device: the next page finds there what a closed or reloaded one has left open. */
export class Journal<Entry extends { readonly id: string }> {
  readonly #rules: JournalRules<Entry>;
  readonly #parts: JournalParts;
  readonly #writes = new Sequencer();
  #entries: readonly Entry[];
  #isStored = true;
  #isOver = false;

  constructor(rules: JournalRules<Entry>, parts: JournalParts) {
    this.#rules = rules;
    this.#parts = parts;
    const last = lastSessions.get(rules.key);
    // Only journals of the same kind share a key.
    this.#entries = last && last.userId === parts.userId ? (last.entries as readonly Entry[]) : [];
    lastSessions.delete(rules.key);
  }

  async read(): Promise<readonly Entry[]> {
    const { key, readEntry, isRemembered } = this.#rules;
    const readAll = (value: unknown): readonly Entry[] => requiredList(JSON.parse(required(value, 'string')), readEntry);
    this.#entries = (await this.#use(() => this.#parts.store.read(key, readAll))) ?? this.#entries;
    return this.#entries.filter(isRemembered);
  }

  /** Adds an entry, or replaces the one with its id. */
  write(entry: Entry): Promise<void> {
    return this.#writes.run(async () => {
      // Another tab may have written since.
      const others = (await this.read()).filter(({ id }) => id !== entry.id);
      // The next user of the device must not find it.
      if (this.#isOver) return;
      this.#entries = [...others, entry].filter(this.#rules.isRemembered);
      await this.#use(() => this.#parts.store.write(this.#rules.key, JSON.stringify(this.#entries)));
    });
  }

  dispose(): void {
    const { userId } = this.#parts;
    this.#isOver = true;
    if (userId !== undefined) lastSessions.set(this.#rules.key, { userId, entries: this.#entries });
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
