import { Journal, type JournalParts } from '../../backend/storage/journal';
import { optional, required, requiredEnum } from '../../core/wire/json';
import { type OrderRequest, readOrderRequest } from './orderRequest';

/** `sent`: the outcome is awaited. `missed`: it was not found in time, and the user knows that. `ended`: the user knows the outcome. */
const states = ['sent', 'missed', 'ended'] as const;

/** A request for an order that the broker may have executed. */
export interface SentOrder {
  readonly id: string;
  readonly accountId: string;
  readonly request: OrderRequest;
  readonly state: (typeof states)[number];
  /** When it was sent, in milliseconds since 1970. */
  readonly since: number;
  /** The order that it has placed. Equal requests of other tabs must not be taken for it. */
  readonly placedId?: number | undefined;
}

/** Milliseconds after which nobody waits for an outcome any more. */
const memory = 3_600_000;
/** Longer than any request that still waits for an equal order. */
const placedMemory = 3 * memory;

const isRemembered = ({ state, since, placedId }: SentOrder): boolean =>
  (state !== 'ended' || placedId !== undefined) && Math.abs(Date.now() - since) < (placedId === undefined ? memory : placedMemory);

/** Also the orders that are known: the next session must not take them for lost ones. */
const atSignOut = (order: SentOrder): SentOrder => order;

/** Requests for orders without a known outcome, and orders that were placed recently. */
export class OrderJournal extends Journal<SentOrder> {
  constructor(parts: JournalParts) {
    super({ key: 'orders', readEntry, isRemembered, atSignOut }, parts);
  }
}

function readEntry(value: unknown): SentOrder {
  const entry = required(value, 'map');
  return {
    id: required(entry.id, 'string'),
    accountId: required(entry.accountId, 'string'),
    request: readOrderRequest(required(entry.request, 'map')),
    state: requiredEnum(states.indexOf(entry.state as SentOrder['state']), states),
    since: required(entry.since, 'int'),
    placedId: optional(entry.placedId, 'int'),
  };
}
