import type { NamedStore } from '../../backend/storage/namedStores';
import type { Logger } from '../../core/log/logger';
import { required, requiredEnum, requiredList } from '../../core/wire/json';
import type { Payment } from './payment';

/**
 * `confirmed`: nothing was sent yet. `sent`: the broker may have executed it. `accepted`, `refused`: it has answered, or the
 * payment was never sent. `unclear`: the answer will never be known, and the user was asked to check the history.
 */
const states = ['confirmed', 'sent', 'accepted', 'refused', 'unclear'] as const;

/** A confirmed payment and what has become of it. */
export interface JournalEntry {
  /** Its `Request-ID`: the broker executes each once. */
  readonly id: string;
  readonly payment: Payment;
  readonly state: (typeof states)[number];
  /** When it reached this state, in milliseconds since 1970. */
  readonly since: number;
}

interface Parts {
  readonly store: Pick<NamedStore, 'read' | 'write'>;
  readonly userId: string | undefined;
  readonly log: Logger;
}

const key = 'payments';
/** Milliseconds for which a payment that has ended is remembered. */
const memory = 3_600_000;

export const isOpen = ({ state }: JournalEntry): boolean => state === 'confirmed' || state === 'sent';

const isRemembered = (entry: JournalEntry): boolean => isOpen(entry) || Math.abs(Date.now() - entry.since) < memory;

/** Signing out clears the storage, but the same user may sign in again while a payment is open. */
let lastSession: { readonly userId: string; readonly entries: readonly JournalEntry[] } | undefined;

/** One entry for each confirmed payment, on the device. Every tab reads it; only the one that carries out a payment writes. */
export class PaymentJournal {
  readonly #parts: Parts;
  #entries: readonly JournalEntry[];
  #isStored = true;
  #isOver = false;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#entries = lastSession && lastSession.userId === parts.userId ? lastSession.entries : [];
    lastSession = undefined;
  }

  async read(): Promise<readonly JournalEntry[]> {
    const { store } = this.#parts;
    this.#entries = (await this.#use(() => store.read(key, readEntries))) ?? this.#entries;
    return this.#entries.filter(isRemembered);
  }

  /** Adds an entry, or replaces the one with its id. */
  async write(entry: JournalEntry): Promise<void> {
    const { store } = this.#parts;
    // A tab that has slept may write without its turn.
    await this.read();
    // The next user of the device must not find it.
    if (this.#isOver) return;
    this.#entries = [...this.#entries.filter((each) => each.id !== entry.id && isRemembered(each)), entry];
    await this.#use(() => store.write(key, JSON.stringify(this.#entries)));
  }

  dispose(): void {
    const { userId } = this.#parts;
    this.#isOver = true;
    if (userId !== undefined) lastSession = { userId, entries: this.#entries };
  }

  /** Without storage, or on a full device, the entries stay in memory. */
  async #use<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (!this.#isStored) return undefined;
    try {
      return await work();
    } catch (error) {
      this.#isStored = false;
      this.#parts.log.exception('Payments are not stored', error, 'PaymentJournal');
      return undefined;
    }
  }
}

const readEntries = (value: unknown): readonly JournalEntry[] =>
  requiredList(JSON.parse(required(value, 'string')), (each) => {
    const entry = required(each, 'map');
    const payment = required(entry.payment, 'map');
    return {
      id: required(entry.id, 'string'),
      state: requiredEnum(states.indexOf(entry.state as JournalEntry['state']), states),
      since: required(entry.since, 'int'),
      payment: {
        name: required(payment.name, 'string'),
        accountId: required(payment.accountId, 'string'),
        accountNumbers: requiredList(payment.accountNumbers, (number) => required(number, 'string')),
        path: required(payment.path, 'string'),
        body: required(payment.body, 'map'),
      },
    };
  });
