import { Journal, type JournalParts } from '../../backend/storage/journal';
import { isEqual } from '../../core/isEqual';
import { required, requiredEnum, requiredList } from '../../core/wire/json';
import type { Payment } from './payment';

/**
 * `confirmed`: nothing was sent yet. `sent`: the broker may have executed it. `accepted`, `refused`: it has answered, or the
 * payment was never sent. `unclear`: nobody knows whether the broker has executed it. `Payments` lists what leads from one to the next.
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
  /** The user has confirmed an equal payment after it had been unclear: the broker may have executed it before that. */
  readonly wasUnclear?: boolean;
  /** It is unclear only because the broker was down. */
  readonly isDown?: boolean;
  /** The broker said that it executes each id once when this one was sent. After a reload, the configuration may be late. */
  readonly isIdempotent?: boolean;
  /** The user may not have read what has become of it: its receipt has not been on screen, or the session ended soon afterwards. */
  readonly isUnread?: boolean;
}

/** Milliseconds for which a payment that has ended is remembered. */
const memory = 3_600_000;
/** The same for one that is open or unread. The broker forgets its id then, too. */
const longestMemory = 24 * memory;
/** Milliseconds until a receipt has loaded and was read, also over a slow connection. */
const longestReading = 10_000;

export const isOpen = ({ state }: JournalEntry): boolean => state === 'confirmed' || state === 'sent';

const isYoungerThan = (age: number, { since }: JournalEntry): boolean => Math.abs(Date.now() - since) < age;

const isRemembered = (entry: JournalEntry): boolean => isYoungerThan(isOpen(entry) || entry.isUnread ? longestMemory : memory, entry);

function atSignOut(entry: JournalEntry): JournalEntry | undefined {
  if (isOpen(entry) || entry.isUnread) return entry;
  if (isYoungerThan(longestReading, entry)) return { ...entry, isUnread: true };
  return entry.state === 'unclear' ? entry : undefined;
}

/** One entry for each confirmed payment. Every tab reads it, and writes payments only in turn. */
export class PaymentJournal extends Journal<JournalEntry> {
  readonly #read: Set<string>;

  constructor(parts: JournalParts) {
    const read = new Set<string>();
    super({ key: 'payments', readEntry, isRemembered, atSignOut: (entry) => (read.has(entry.id) ? undefined : atSignOut(entry)) }, parts);
    this.#read = read;
  }

  /** The next start does not report the payment. After a message, a sign-out may still take it for unread. */
  async noteReceipt(payment: Payment, state: 'told' | 'read'): Promise<void> {
    for (const entry of await this.read()) {
      if (entry.state !== 'accepted' || !isEqual(entry.payment, payment)) continue;
      if (state === 'read') this.#read.add(entry.id);
      await this.write({ ...entry, isUnread: false });
    }
  }
}

function readEntry(value: unknown): JournalEntry {
  const entry = required(value, 'map');
  const payment = required(entry.payment, 'map');
  return {
    id: required(entry.id, 'string'),
    state: requiredEnum(states.indexOf(entry.state as JournalEntry['state']), states),
    since: required(entry.since, 'int'),
    wasUnclear: entry.wasUnclear === true,
    isDown: entry.isDown === true,
    isIdempotent: entry.isIdempotent === true,
    isUnread: entry.isUnread === true,
    payment: {
      name: required(payment.name, 'string'),
      accountId: required(payment.accountId, 'string'),
      accountNumbers: requiredList(payment.accountNumbers, (number) => required(number, 'string')),
      path: required(payment.path, 'string'),
      body: required(payment.body, 'map'),
    },
  };
}
