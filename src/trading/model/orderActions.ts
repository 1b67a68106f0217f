import { BehaviorSubject } from 'rxjs';
import { delay } from '../../core/async/delay';
import { brokerClock } from '../../core/brokerClock';
import type { Decimal } from '../../core/decimal';
import type { Logger } from '../../core/log/logger';
import type { HistoryStore } from './historyStore';
import { NotCarriedOutFailure } from './lostAnswer';
import { isSameLevel, sideOf } from './orderRules';
import type { OrdersStore } from './ordersStore';
import type { QuoteBook } from './quotes/quoteBook';
import { OrderUnknownFailure } from './tradingFailures';
import type { NewOrder, OrderChange, TradeRecord, TradingHub } from './tradingHub';

interface Placement {
  readonly orderId: number;
  /** Undefined if the broker has accepted the order but does not list it yet. */
  readonly order: TradeRecord | undefined;
}

interface OrderActionsSources {
  readonly hub: Pick<TradingHub, 'placeOrder' | 'modifyOrder' | 'deleteOrder' | 'closeOrder' | 'openedOrders' | 'ordersHistory'>;
  readonly orders: Pick<OrdersStore, 'states' | 'whenListed'>;
  readonly history: Pick<HistoryStore, 'states'>;
  readonly quotes: Pick<QuoteBook, 'read'>;
  readonly log: Logger;
  readonly wait?: (milliseconds: number) => Promise<void>;
}

/** `late`: the response takes unusually long. `unsure`: it was lost, and the outcome is being looked for. */
export type RequestState = 'sending' | 'late' | 'unsure';

/** Order ids are unique only per trading server, so the key includes the account. */
export const orderKey = (accountId: string, orderId: number): string => `${accountId} ${orderId}`;

/** Searches the account's records for the outcome of a request; undefined = not found yet. */
type Search<Result> = (open: readonly TradeRecord[]) => Promise<Result | undefined> | Result | undefined;

/** Milliseconds. */
const usualAnswer = 8_000;
/** Milliseconds until an accepted order appears in the account's list. */
const listingTime = 15_000;
/**
 * Milliseconds to search for the outcome of a request without a response: after a lost connection it may still be carried out. If
 * "nothing happened" is reported too early, the user repeats it.
 */
const doubtTime = 30_000;
const betweenLooks = 3_000;
const minute = 60_000;
const day = 86_400_000;
const isDone = (): true => true;

/**
 * Everything that changes an order. Nothing is ever sent twice: if a response is lost, the outcome is read from the
 * account's records.
 */
export class OrderActions {
  /**
   * Running requests by `orderKey`, and those for new orders by account. The next one with the same key is accepted when the
   * outcome is known, whichever sheet it comes from.
   */
  readonly running = new BehaviorSubject<ReadonlyMap<string, RequestState>>(new Map());
  readonly #sources: OrderActionsSources;
  readonly #wait: (milliseconds: number) => Promise<void>;
  #isDisposed = false;

  constructor(sources: OrderActionsSources) {
    this.#sources = sources;
    this.#wait = sources.wait ?? delay;
  }

  /** Undefined if another order of the account is being sent: then nothing was sent. */
  place(accountId: string, order: NewOrder, onUnsure: () => void): Promise<Placement | undefined> {
    const search = this.#searchFor(accountId, order);
    return this.#alone(accountId, onUnsure, async (doubt) => {
      const orderId = await this.#once(accountId, () => this.#sources.hub.placeOrder(accountId, order), doubt, search);
      return { orderId, order: await this.#find(accountId, orderId) };
    });
  }

  /** Undefined if another request for the trade is running: then nothing was sent. */
  close(accountId: string, { id, volume: whole }: TradeRecord, volume: Decimal, onUnsure: () => void): Promise<true | undefined> {
    const send = () => this.#sources.hub.closeOrder(accountId, id, volume).then(isDone);
    return this.#alone(orderKey(accountId, id), onUnsure, (doubt) =>
      this.#once(accountId, send, doubt, (open) => {
        const rest = open.find((record) => record.id === id)?.volume;
        // Another device may have closed less in the meantime.
        return !rest || rest.lte(whole.minus(volume)) || undefined;
      }),
    );
  }

  remove(accountId: string, { id }: TradeRecord, onUnsure: () => void): Promise<true | undefined> {
    const send = () => this.#sources.hub.deleteOrder(accountId, id).then(isDone);
    return this.#alone(orderKey(accountId, id), onUnsure, (doubt) =>
      this.#once(accountId, send, doubt, (open) => !open.some((record) => record.id === id) || undefined),
    );
  }

  /** False if the order has ended before the change. */
  modify(accountId: string, change: OrderChange, onUnsure: () => void): Promise<boolean | undefined> {
    const send = () => this.#sources.hub.modifyOrder(accountId, change).then(isDone);
    return this.#alone(orderKey(accountId, change.orderId), onUnsure, (doubt) =>
      this.#once<boolean>(accountId, send, doubt, (open) => {
        const order = open.find(({ id }) => id === change.orderId);
        if (!order) return false;
        if (!order.price.eq(change.price)) return undefined;
        return (isSameLevel(change.stopLoss, order.stopLoss) && isSameLevel(change.takeProfit, order.takeProfit)) || undefined;
      }),
    );
  }

  dispose(): void {
    this.#isDisposed = true;
    this.running.complete();
  }

  async #find(accountId: string, orderId: number): Promise<TradeRecord | undefined> {
    const { hub, orders } = this.#sources;
    const listed = await orders.whenListed(accountId, orderId, listingTime);
    if (listed) return listed;
    // The store only has the active account's orders, and the user may have switched accounts.
    const open = await hub.openedOrders(accountId).catch(() => []);
    return open.find(({ id }) => id === orderId);
  }

  /** A new order is one that the account did not have before, open or already closed. */
  #searchFor(accountId: string, order: NewOrder): Search<number> {
    const known = this.#knownIds(accountId);
    // Until the lists are loaded, equal trades from earlier are unknown too. The broker's clock distinguishes them.
    const earliest = (this.#sources.quotes.read(order.symbol)?.time ?? 0) - minute;
    const isIt = (record: TradeRecord): boolean =>
      !known.has(record.id) &&
      record.openTime.getTime() >= earliest &&
      record.state !== 'closedPart' &&
      record.symbol === order.symbol &&
      record.volume.eq(order.volume) &&
      sideOf(record.type) === sideOf(order.type);
    return async (open) => {
      const now = brokerClock.now();
      const found =
        open.find(isIt) ?? (await this.#sources.hub.ordersHistory(accountId, new Date(now - day), new Date(now + day))).find(isIt);
      return found?.id;
    };
  }

  #knownIds(accountId: string): ReadonlySet<number> {
    const open = this.#sources.orders.states.value.data;
    const closed = this.#sources.history.states.value.data;
    const own = [...(open?.accountId === accountId ? open.records : []), ...(closed?.accountId === accountId ? closed.trades : [])];
    return new Set(own.map(({ id }) => id));
  }

  async #alone<Result>(key: string, onUnsure: () => void, act: (doubt: () => void) => Promise<Result>): Promise<Result | undefined> {
    if (this.running.value.has(key)) return undefined;
    const change = (state: RequestState): void => this.running.next(new Map([...this.running.value, [key, state]]));
    change('sending');
    const late = setTimeout(() => change('late'), usualAnswer);
    try {
      return await act(() => {
        clearTimeout(late);
        change('unsure');
        onUnsure();
      });
    } finally {
      clearTimeout(late);
      this.running.next(new Map([...this.running.value].filter(([each]) => each !== key)));
    }
  }

  async #once<Result>(accountId: string, send: () => Promise<Result>, onUnsure: () => void, search: Search<Result>): Promise<Result> {
    try {
      return await send();
    } catch (error) {
      if (!(error instanceof OrderUnknownFailure)) throw error;
      this.#sources.log.warning('The answer to an order was lost', 'OrderActions');
      onUnsure();
      for (let waited = 0; ; waited += betweenLooks) {
        const found = await this.#look(accountId, search);
        if (found !== undefined) return found;
        if (waited >= doubtTime) throw new NotCarriedOutFailure(error);
        await this.#wait(betweenLooks);
      }
    }
  }

  /** Reading is idempotent, so it is retried until the account answers. */
  async #look<Result>(accountId: string, search: Search<Result>): Promise<Result | undefined> {
    while (!this.#isDisposed) {
      try {
        return await search(await this.#sources.hub.openedOrders(accountId));
      } catch (error) {
        this.#sources.log.exception('The outcome of an order is still unknown', error, 'OrderActions');
        await this.#wait(betweenLooks);
      }
    }
    // Signed out: there is nobody to notify.
    return new Promise(() => undefined);
  }
}
