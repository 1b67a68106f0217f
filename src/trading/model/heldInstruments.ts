import { BehaviorSubject, Subscription } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { NamedStore } from '../../backend/storage/namedStores';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { required, requiredMap } from '../../core/wire/json';
import type { OrdersStore } from './ordersStore';
import type { SymbolGroup } from './portfolio';

type Counts = Readonly<Record<string, number>>;

/** Number of open trades and of pending orders by instrument. */
export interface Held {
  readonly trades: Counts;
  readonly orders: Counts;
}

interface Parts {
  readonly accounts: Pick<AccountsService, 'active'>;
  readonly orders: Pick<OrdersStore, 'states'>;
  /** Cleared at sign-out. */
  readonly store: Pick<NamedStore, 'read' | 'write'>;
  readonly log: Logger;
}

const none: Held = { trades: {}, orders: {} };
/** Milliseconds that a list may wait for trades of which the device knows nothing yet. */
const patience = 1500;

const keyOf = (accountId: string): string => `held ${accountId}`;

const countsOf = (groups: readonly SymbolGroup[]): Counts =>
  Object.fromEntries(groups.map(({ symbol, records }) => [symbol, records.length]));

const readCounts = (value: unknown): Counts => requiredMap(value, (count, symbol) => required(count, 'int', symbol));

function readHeld(value: unknown): Held {
  const { trades, orders } = required(value, 'map', 'held');
  return { trades: readCounts(trades), orders: readCounts(orders) };
}

/** Only open trades use margin. */
const usesMargin = ({ equity, freeMargin }: TradingAccount): boolean => (equity && freeMargin && !equity.eq(freeMargin)) ?? false;

/**
 * What the active account holds in each instrument. The trading server tells it up to a second after the lists are on screen: until then
 * it is what the device remembers, so that the lists keep the room and nothing moves under the finger.
 */
export class HeldInstruments {
  /** Undefined for the moment in which it is not known; lists wait for it. */
  readonly current = new BehaviorSubject<Held | undefined>(undefined);
  readonly #known = new Map<string, Held>();
  readonly #parts: Parts;
  readonly #subscriptions = new Subscription();
  #accountId: string | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#subscriptions.add(parts.accounts.active.subscribe((account) => this.#select(account)));
    this.#subscriptions.add(
      parts.orders.states.subscribe(({ data }) => {
        if (data) this.#take(data.accountId, { trades: countsOf(data.trades), orders: countsOf(data.orders) });
      }),
    );
  }

  dispose(): void {
    clearTimeout(this.#timer);
    this.#subscriptions.unsubscribe();
    this.current.complete();
  }

  #select(account: TradingAccount | undefined): void {
    if (account?.id === this.#accountId) return;
    clearTimeout(this.#timer);
    this.#accountId = account?.id;
    const known = account && this.#known.get(account.id);
    this.current.next(known);
    if (!account || known) return;
    this.#timer = setTimeout(() => this.#guess(account.id, none), patience);
    void this.#recall(account);
  }

  async #recall(account: TradingAccount): Promise<void> {
    const last = await this.#parts.store.read(keyOf(account.id), readHeld).catch(() => undefined);
    if (!isEqual(last?.trades ?? {}, {}) || !usesMargin(account)) this.#guess(account.id, last ?? none);
  }

  #guess(accountId: string, held: Held): void {
    if (accountId === this.#accountId && !this.current.value) this.current.next(held);
  }

  #take(accountId: string, held: Held): void {
    if (isEqual(held, this.#known.get(accountId))) return;
    this.#known.set(accountId, held);
    if (accountId === this.#accountId) this.current.next(held);
    this.#parts.store
      .write(keyOf(accountId), held)
      .catch((error: unknown) => this.#parts.log.exception('The instruments are not remembered', error, 'HeldInstruments'));
  }
}
