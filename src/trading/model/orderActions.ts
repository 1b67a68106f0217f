import { BehaviorSubject, type Subscription } from 'rxjs';
import { delay } from '../../core/async/delay';
import { brokerClock } from '../../core/brokerClock';
import type { Decimal } from '../../core/decimal';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import type { HistoryStore } from './historyStore';
import { OrderUnconfirmedFailure } from './lostAnswer';
import type { OrderJournal, SentOrder } from './orderJournal';
import { type OrderOutcome, type OrderRequest, outcomeOf } from './orderRequest';
import { isPendingType, sideOf } from './orderRules';
import type { OrdersStore } from './ordersStore';
import type { QuoteBook } from './quotes/quoteBook';
import { OrderUnknownFailure } from './tradingFailures';
import type { NewOrder, OrderChange, TradeRecord, TradingHub } from './tradingHub';

export interface EndedOrderRequest extends Pick<SentOrder, 'accountId' | 'request'> {
  /** Undefined if it was not found in time. */
  readonly outcome: OrderOutcome | undefined;
}

interface OrderActionsSources {
  readonly hub: Pick<TradingHub, 'placeOrder' | 'modifyOrder' | 'deleteOrder' | 'closeOrder' | 'openedOrders' | 'ordersHistory'>;
  readonly orders: Pick<OrdersStore, 'states' | 'whenListed'>;
  readonly history: Pick<HistoryStore, 'states'>;
  readonly quotes: Pick<QuoteBook, 'read'>;
  readonly journal: Pick<OrderJournal, 'read' | 'write' | 'dispose'>;
  /** Tells users the outcome of a request whose caller is gone. */
  readonly tell: (ended: EndedOrderRequest) => void;
  readonly log: Logger;
  readonly wait?: (milliseconds: number) => Promise<void>;
}

export interface RunningRequest {
  /** `late`: the response takes unusually long. `unsure`: it was lost, and the outcome is being looked for. */
  readonly state: 'sending' | 'late' | 'unsure';
  /** Name of the instrument. */
  readonly symbol: string;
}

/** Order ids are unique only per trading server, so the key includes the account. */
export const orderKey = (accountId: string, orderId: number): string => `${accountId} ${orderId}`;

const keyOf = ({ accountId, request }: SentOrder): string => (request.type === 'place' ? accountId : orderKey(accountId, request.orderId));

/** Milliseconds. */
const usualAnswer = 8_000;
/** Milliseconds until an accepted order appears in the account's list. */
const listingTime = 15_000;
/**
 * Milliseconds to search for the outcome of a request without a response: after a lost connection it may still be carried out. If the
 * search ends too early, the user repeats it.
 */
const doubtTime = 30_000;
const betweenLooks = 3_000;
const minute = 60_000;
const day = 86_400_000;

/**
 * Everything that changes an order. Nothing is ever sent twice: if a response is lost, or the page was reloaded before it, the outcome is
 * read from the account's records.
 */
export class OrderActions {
  /**
   * Running requests by `orderKey`, and those for new orders by account. The next one with the same key is accepted when the
   * outcome is known, whichever sheet it comes from.
   */
  readonly running = new BehaviorSubject<ReadonlyMap<string, RunningRequest>>(new Map());
  readonly #sources: OrderActionsSources;
  readonly #wait: (milliseconds: number) => Promise<void>;
  readonly #lists: Subscription;
  /** Requests whose outcome was not found in time. It may still appear. */
  #missed: readonly SentOrder[] = [];
  #isDisposed = false;

  constructor(sources: OrderActionsSources) {
    this.#sources = sources;
    this.#wait = sources.wait ?? delay;
    this.#lists = sources.orders.states.subscribe(() => this.#findMissed());
  }

  /** Undefined if another order of the account is being sent: then nothing was sent. */
  place(accountId: string, order: NewOrder, onUnsure: () => void): Promise<OrderOutcome | undefined> {
    const { symbol, volume, type } = order;
    // The broker's clock tells this order from equal ones of earlier, which may not be loaded yet.
    const earliest = (this.#sources.quotes.read(symbol)?.time ?? 0) - minute;
    const others = this.#ordersSince(accountId, earliest);
    const request = { type: 'place', symbol, volume, side: sideOf(type) ?? 'buy', earliest, others } as const;
    return this.#carryOut(accountId, request, onUnsure, async () => {
      const orderId = await this.#sources.hub.placeOrder(accountId, order);
      return { isDone: true, orderId, order: await this.#find(accountId, orderId) };
    });
  }

  /** Undefined if another request for the trade is running: then nothing was sent. */
  close(accountId: string, trade: TradeRecord, volume: Decimal, onUnsure: () => void): Promise<OrderOutcome | undefined> {
    const { id: orderId, symbol } = trade;
    return this.#carryOut(accountId, { type: 'close', symbol, orderId, rest: trade.volume.minus(volume) }, onUnsure, async () => {
      await this.#sources.hub.closeOrder(accountId, orderId, volume);
      return { isDone: true, orderId };
    });
  }

  remove(accountId: string, { id: orderId, symbol }: TradeRecord, onUnsure: () => void): Promise<OrderOutcome | undefined> {
    return this.#carryOut(accountId, { type: 'remove', symbol, orderId }, onUnsure, async () => {
      await this.#sources.hub.deleteOrder(accountId, orderId);
      return { isDone: true, orderId };
    });
  }

  modify(accountId: string, { symbol }: TradeRecord, change: OrderChange, onUnsure: () => void): Promise<OrderOutcome | undefined> {
    return this.#carryOut(accountId, { type: 'modify', symbol, ...change }, onUnsure, async () => {
      await this.#sources.hub.modifyOrder(accountId, change);
      return { isDone: true, orderId: change.orderId };
    });
  }

  /** Whether an order that is no longer listed ended as a trade: a pending one may have been filled and closed while the phone slept. */
  async wasTrade(accountId: string, { id, type }: TradeRecord): Promise<boolean> {
    if (!isPendingType(type)) return true;
    const ended = await this.#ended(accountId).catch(() => []);
    return ended.some((each) => each.id === id && !isPendingType(each.type));
  }

  /** Finds the outcome of requests whose page was closed or reloaded. */
  async resume(): Promise<void> {
    const { journal, log } = this.#sources;
    const sent = await journal.read();
    this.#missed = [...this.#missed, ...sent.filter(({ state }) => state === 'missed')];
    this.#findMissed();
    const finish = (each: SentOrder) =>
      this.#finish(each).catch((error: unknown) => log.exception('The outcome of an order stays unknown', error, 'OrderActions'));
    await Promise.all(sent.filter(({ state }) => state === 'sent').map(finish));
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#lists.unsubscribe();
    this.#sources.journal.dispose();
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

  #ordersSince(accountId: string, earliest: number): readonly number[] {
    const open = this.#sources.orders.states.value.data;
    const closed = this.#sources.history.states.value.data;
    const own = [...(open?.accountId === accountId ? open.records : []), ...(closed?.accountId === accountId ? closed.trades : [])];
    return own.filter(({ openTime }) => openTime.getTime() >= earliest).map(({ id }) => id);
  }

  async #carryOut(
    accountId: string,
    request: OrderRequest,
    onUnsure: () => void,
    send: () => Promise<OrderOutcome>,
  ): Promise<OrderOutcome | undefined> {
    const id = request.type === 'place' ? randomId() : orderKey(accountId, request.orderId);
    const sent: SentOrder = { id, accountId, request, state: 'sent', since: Date.now() };
    if (this.running.value.has(keyOf(sent))) return undefined;
    return this.#run(sent, 'sending', async () => {
      this.#missed = this.#missed.filter((each) => each.id !== id);
      // Sent without waiting for the storage, because prices move.
      this.#write(sent);
      try {
        return this.#end(sent, await send());
      } catch (error) {
        if (!(error instanceof OrderUnknownFailure)) {
          this.#write({ ...sent, state: 'ended' });
          throw error;
        }
        this.#sources.log.warning('The answer to an order was lost', 'OrderActions');
        this.#show(sent, 'unsure');
        onUnsure();
        const outcome = this.#end(sent, await this.#search(sent, 0));
        if (!outcome) throw new OrderUnconfirmedFailure(error);
        return outcome;
      }
    });
  }

  async #finish(sent: SentOrder): Promise<void> {
    const { journal, tell } = this.#sources;
    if (this.running.value.has(keyOf(sent))) return;
    await this.#run(sent, 'late', async () => {
      const outcome = await this.#search(sent, Math.abs(Date.now() - sent.since));
      // Another tab may have sent it, and have told the outcome.
      if (!(await journal.read()).some(({ id }) => id === sent.id)) return;
      tell({ ...sent, outcome: this.#end(sent, outcome) });
    });
  }

  async #run<Result>(sent: SentOrder, state: RunningRequest['state'], work: () => Promise<Result>): Promise<Result> {
    const key = keyOf(sent);
    this.#show(sent, state);
    const late = setTimeout(() => this.running.value.get(key)?.state === 'sending' && this.#show(sent, 'late'), usualAnswer);
    try {
      return await work();
    } finally {
      clearTimeout(late);
      this.running.next(new Map([...this.running.value].filter(([each]) => each !== key)));
      this.#findMissed();
    }
  }

  #show(sent: SentOrder, state: RunningRequest['state']): void {
    this.running.next(new Map([...this.running.value, [keyOf(sent), { state, symbol: sent.request.symbol }]]));
  }

  /** Undefined if there is no outcome in time. `waited`: milliseconds since the request was sent. */
  async #search(sent: SentOrder, waited: number): Promise<OrderOutcome | undefined> {
    for (let passed = waited; ; passed += betweenLooks) {
      const outcome = await this.#look(sent);
      if (outcome || passed >= doubtTime) return outcome;
      await this.#wait(betweenLooks);
    }
  }

  /** Reading is idempotent, so it is retried until the account answers. */
  async #look({ accountId, request }: SentOrder): Promise<OrderOutcome | undefined> {
    const { hub, log } = this.#sources;
    while (!this.#isDisposed) {
      try {
        const outcome = outcomeOf(request, await hub.openedOrders(accountId));
        if (outcome || request.type !== 'place') return outcome;
        return outcomeOf(request, await this.#ended(accountId));
      } catch (error) {
        log.exception('The outcome of an order is still unknown', error, 'OrderActions');
        await this.#wait(betweenLooks);
      }
    }
    // Signed out: there is nobody to notify.
    return new Promise(() => undefined);
  }

  #ended(accountId: string): Promise<readonly TradeRecord[]> {
    const now = brokerClock.now();
    return this.#sources.hub.ordersHistory(accountId, new Date(now - day), new Date(now + day));
  }

  #findMissed(): void {
    const { data } = this.#sources.orders.states.value;
    for (const { id } of this.#missed) {
      // Read again: an order that was just found is none of the others.
      const sent = this.#missed.find((each) => each.id === id);
      // An order that is being placed may look the same.
      if (!sent || data?.accountId !== sent.accountId || this.running.value.has(keyOf(sent))) continue;
      const outcome = outcomeOf(sent.request, data.records);
      if (!outcome) continue;
      this.#missed = this.#missed.filter((each) => each !== sent);
      this.#end(sent, outcome);
      this.#sources.tell({ ...sent, outcome });
    }
  }

  /** `outcome`: undefined if it was not found in time. */
  #end(sent: SentOrder, outcome: OrderOutcome | undefined): OrderOutcome | undefined {
    const state = outcome ? 'ended' : 'missed';
    this.#write({ ...sent, state });
    if (!outcome) this.#missed = [...this.#missed, { ...sent, state }];
    else if (sent.request.type === 'place') this.#missed = this.#missed.map((missed) => this.#tellApart(missed, outcome.orderId));
    return outcome;
  }

  /** The user may have repeated an order, with the same volume. */
  #tellApart(missed: SentOrder, orderId: number): SentOrder {
    const { request } = missed;
    if (request.type !== 'place') return missed;
    const next = { ...missed, request: { ...request, others: [...request.others, orderId] } };
    this.#write(next);
    return next;
  }

  #write(sent: SentOrder): void {
    void this.#sources.journal.write(sent);
  }
}
