import {
  BehaviorSubject,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  EMPTY,
  exhaustMap,
  filter,
  firstValueFrom,
  map,
  type Observable,
  of,
  type Subscription,
  startWith,
  switchMap,
  take,
  takeUntil,
  timer,
} from 'rxjs';
import { delay } from '../../core/async/delay';
import { Sequencer } from '../../core/async/sequencer';
import { brokerClock } from '../../core/brokerClock';
import type { Decimal } from '../../core/decimal';
import { groupBy } from '../../core/groupBy';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import type { HistoryStore } from './historyStore';
import type { OrderJournal, SentOrder } from './orderJournal';
import { type OrderOutcome, type OrderRequest, outcomeOf } from './orderRequest';
import { sideOf } from './orderRules';
import type { OrdersStore } from './ordersStore';
import type { QuoteBook } from './quotes/quoteBook';
import { OrderAnswerLostFailure, OrderUnconfirmedFailure } from './tradingFailures';
import type { NewOrder, OrderChange, TradeRecord, TradingHub } from './tradingHub';

/** What the user has to know of a request, whatever they are doing by now. */
export interface OrderReport extends Pick<SentOrder, 'accountId' | 'request'> {
  /** `sought`: the response was lost, and the app looks for the outcome. `missed`: it was not found in time. */
  readonly outcome: OrderOutcome | 'sought' | 'missed';
  /** Nobody waits for the request any more: its page was reloaded, or the outcome was not found in time. */
  readonly isEarlier: boolean;
}

interface OrderActionsSources {
  readonly hub: Pick<TradingHub, 'placeOrder' | 'modifyOrder' | 'deleteOrder' | 'closeOrder' | 'openedOrders' | 'ordersHistory' | 'events'>;
  readonly orders: Pick<OrdersStore, 'states' | 'isLive$' | 'whenListed'>;
  readonly history: Pick<HistoryStore, 'states'>;
  readonly quotes: Pick<QuoteBook, 'read'>;
  readonly journal: Pick<OrderJournal, 'read' | 'write' | 'dispose'>;
  /** Shows a message. */
  readonly showOutcome: (report: OrderReport) => void;
  readonly log: Logger;
  readonly wait?: (milliseconds: number) => Promise<void>;
}

export interface RunningRequest {
  /** The response takes unusually long: ask the user not to repeat the request. */
  readonly isLate: boolean;
  readonly request: OrderRequest;
}

/** Order ids are unique only per trading server, so the key includes the account. */
export const orderKey = (accountId: string, orderId: number): string => `${accountId} ${orderId}`;

const keyOf = ({ accountId, request }: SentOrder): string => (request.type === 'place' ? accountId : orderKey(accountId, request.orderId));

/** Requests that are still awaited get the first orders that fit, in the same sequence in all tabs. */
const rankOf = ({ state, id }: SentOrder): string => `${state === 'sent' ? 0 : 1} ${id}`;

/** Milliseconds. */
const usualAnswer = 8_000;
/** Milliseconds until an accepted order appears in the account's list. */
const listingTime = 15_000;
/** Milliseconds until the list shows how much of a trade was closed. */
const closingTime = 3_000;
/**
 * Milliseconds to search for the outcome of a request without a response: after a lost connection it may still be carried out. If the
 * search ends too early, the user repeats it.
 */
const doubtTime = 30_000;
const betweenLooks = 3_000;
const readingTime = 4_000;
const minute = 60_000;
const day = 86_400_000;

/**
 * Everything that changes an order, and the message about its outcome. Nothing is ever sent twice: if a response is lost, or the page was
 * reloaded before it, the outcome is read from the account's records.
 *
 * | State | What happens | Next state | The user reads |
 * |---|---|---|---|
 * | `sent` | the trading server has carried it out | `ended` | what was done; "in progress" if the account does not list a new order yet |
 * | | it has refused it, or nothing was sent | `ended` | why |
 * | | its response is lost, or the trade is not closed although it says so | `sent` | "We are finding out what became of your request." |
 * | | the page is reloaded, or the session ends | `sent` | the next page searches: "still being processed" |
 * | | the search finds the outcome | `ended` | what was done |
 * | | it finds none in 30 seconds | `missed` | "Please check your portfolio before you repeat it." |
 * | `missed` | the outcome appears within an hour | `ended` | what was done |
 *
 * After eight seconds in `sent`, the forms of the same order or account say that it is still being processed.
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
  /** The last change of the journal. */
  #written: Promise<void> = Promise.resolve();
  readonly #messages = new Sequencer();
  #isDisposed = false;

  constructor(sources: OrderActionsSources) {
    this.#sources = sources;
    this.#wait = sources.wait ?? delay;
    this.#lists = sources.orders.states.subscribe(() => void this.#findMissed());
  }

  /** Undefined if another order of the account is being sent: then nothing was sent. */
  place(accountId: string, order: NewOrder): Promise<OrderOutcome | undefined> {
    const { symbol, volume, type } = order;
    // The broker's clock tells this order from equal ones of earlier, which may not be loaded yet.
    const earliest = (this.#sources.quotes.read(symbol)?.time ?? 0) - minute;
    const others = this.#ordersSince(accountId, earliest);
    const request = { type: 'place', symbol, volume, side: sideOf(type) ?? 'buy', earliest, others } as const;
    return this.#carryOut(accountId, request, async () => {
      const orderId = await this.#sources.hub.placeOrder(accountId, order);
      return { isDone: true, orderId, order: await this.#find(accountId, orderId) };
    });
  }

  /** Undefined if another request for the trade is running: then nothing was sent. */
  close(accountId: string, trade: TradeRecord, volume: Decimal): Promise<OrderOutcome | undefined> {
    const { id: orderId, symbol } = trade;
    const rest = trade.volume.minus(volume);
    return this.#carryOut(accountId, { type: 'close', symbol, orderId, volume: trade.volume, rest }, async () => {
      await this.#sources.hub.closeOrder(accountId, orderId, volume);
      const order = await this.#rest(accountId, trade);
      // Accepted, but not carried out: a bank behind the broker may still refuse it.
      if (order?.volume.eq(trade.volume)) throw new OrderAnswerLostFailure();
      return { isDone: true, orderId, order };
    });
  }

  remove(accountId: string, { id: orderId, symbol }: TradeRecord): Promise<OrderOutcome | undefined> {
    return this.#carryOut(accountId, { type: 'remove', symbol, orderId }, async () => {
      await this.#sources.hub.deleteOrder(accountId, orderId);
      return { isDone: true, orderId };
    });
  }

  modify(accountId: string, { symbol }: TradeRecord, change: OrderChange): Promise<OrderOutcome | undefined> {
    return this.#carryOut(accountId, { type: 'modify', symbol, ...change }, async () => {
      await this.#sources.hub.modifyOrder(accountId, change);
      return { isDone: true, orderId: change.orderId };
    });
  }

  /**
   * Emits the last record of an order that has ended without a request of this page. That the list lacks it proves nothing: after a
   * restart of the trading server, lists are incomplete for some seconds.
   */
  ended(accountId: string, { id, openTime }: Pick<TradeRecord, 'id' | 'openTime'>): Observable<TradeRecord> {
    const { hub, orders } = this.#sources;
    const isRecord = (record: TradeRecord): boolean => record.id === id;
    const deletions = hub.events.pipe(
      map((event) => (event.type === 'orderDeleted' && event.accountId === accountId && isRecord(event.order) ? event.order : undefined)),
      filter((order) => order !== undefined),
      startWith(undefined),
    );
    const look = async () => (await this.#ended(accountId, openTime.getTime())).find(isRecord);
    return combineLatest([orders.states, orders.isLive$, this.running, deletions]).pipe(
      debounceTime(0),
      map(([{ data }, isLive, running, last]) => {
        const isMissing = data?.accountId === accountId && !data.records.some(isRecord);
        return isMissing && !running.has(orderKey(accountId, id)) && (last ?? (isLive && 'missing'));
      }),
      distinctUntilChanged(),
      switchMap((end) => {
        if (!end) return EMPTY;
        return end === 'missing' ? timer(0, betweenLooks).pipe(exhaustMap(look)) : of(end);
      }),
      filter((record) => record !== undefined),
      take(1),
    );
  }

  /** Finds the outcome of requests whose page was closed or reloaded. */
  async resume(): Promise<void> {
    const { journal, log } = this.#sources;
    const sent = await journal.read();
    this.#missed = [...this.#missed, ...sent.filter(({ state }) => state === 'missed')];
    void this.#findMissed();
    const finish = (requests: readonly SentOrder[]) =>
      this.#finish(requests).catch((error: unknown) => log.exception('The outcome of an order stays unknown', error, 'OrderActions'));
    const open = sent.filter(({ state }) => state === 'sent');
    await Promise.all([...groupBy(open, keyOf).values()].map(finish));
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#lists.unsubscribe();
    this.#sources.journal.dispose();
    this.running.complete();
  }

  async #find(accountId: string, orderId: number): Promise<TradeRecord | undefined> {
    const { hub, orders } = this.#sources;
    // Its take profit, or another device, may have closed it before the response.
    const closed = this.#closed(accountId).find(({ id }) => id === orderId);
    const listed = closed ?? (await orders.whenListed(accountId, orderId, listingTime));
    if (listed) return listed;
    // The store only has the active account's orders, and the user may have switched accounts.
    const open = await hub.openedOrders(accountId).catch(() => []);
    return open.find(({ id }) => id === orderId);
  }

  /** What the list shows of a trade after it was closed: the broker may close less than it was asked to, or nothing. */
  async #rest(accountId: string, { id, volume }: TradeRecord): Promise<TradeRecord | undefined> {
    const { hub, orders } = this.#sources;
    const find = (records: readonly TradeRecord[]) => records.find((record) => record.id === id);
    const changed = orders.states.pipe(
      filter(({ data }) => data?.accountId !== accountId || !find(data.records)?.volume.eq(volume)),
      takeUntil(timer(closingTime)),
    );
    await firstValueFrom(changed, { defaultValue: undefined });
    const { data } = orders.states.value;
    if (data?.accountId === accountId) return find(data.records);
    // The user has switched accounts, and the store only has the active one's orders.
    const open = await hub.openedOrders(accountId).catch((cause: unknown) => Promise.reject(new OrderAnswerLostFailure({ cause })));
    return find(open);
  }

  /** Trades that the broker has reported as closed. */
  #closed(accountId: string): readonly TradeRecord[] {
    const { data } = this.#sources.history.states.value;
    return data?.accountId === accountId ? data.trades : [];
  }

  #ordersSince(accountId: string, earliest: number): readonly number[] {
    const open = this.#sources.orders.states.value.data;
    const own = [...(open?.accountId === accountId ? open.records : []), ...this.#closed(accountId)];
    return own.filter(({ openTime }) => openTime.getTime() >= earliest).map(({ id }) => id);
  }

  /** The caller tells a failure, which may belong to a field; the outcome is told here. */
  async #carryOut(accountId: string, request: OrderRequest, send: () => Promise<OrderOutcome>): Promise<OrderOutcome | undefined> {
    const id = request.type === 'place' ? randomId() : orderKey(accountId, request.orderId);
    const sent: SentOrder = { id, accountId, request, state: 'sent', since: Date.now() };
    if (this.running.value.has(keyOf(sent))) return undefined;
    return this.#run(sent, false, async () => {
      this.#missed = this.#missed.filter((each) => each.id !== id);
      // Sent without waiting for the storage, because prices move.
      this.#write(sent);
      const outcome = await send().catch((error: unknown) => this.#recover(sent, error));
      this.#end(sent, outcome);
      this.#showOutcome({ accountId, request, outcome, isEarlier: false });
      return outcome;
    });
  }

  /** Finds the outcome if only the response was lost. */
  async #recover(sent: SentOrder, error: unknown): Promise<OrderOutcome> {
    if (!(error instanceof OrderAnswerLostFailure)) {
      this.#write({ ...sent, state: 'ended' });
      throw error;
    }
    this.#sources.log.warning('The answer to an order was lost', 'OrderActions');
    this.#showOutcome({ ...sent, outcome: 'sought', isEarlier: false });
    const outcome = await this.#search(sent, 0);
    if (outcome) return outcome;
    this.#end(sent, undefined);
    throw new OrderUnconfirmedFailure(error);
  }

  /** `requests` have the same key: several tabs may have sent them. */
  async #finish(requests: readonly SentOrder[]): Promise<void> {
    const [first] = requests;
    if (!first || this.running.value.has(keyOf(first))) return;
    await this.#run(first, true, async () => {
      for (const sent of requests) {
        this.#show(sent, true);
        const outcome = await this.#search(sent, Math.abs(Date.now() - sent.since));
        if (await this.#isOpen(sent)) this.#showEarlierOutcome(sent, outcome);
      }
    });
  }

  async #run<Result>(sent: SentOrder, isLate: boolean, work: () => Promise<Result>): Promise<Result> {
    const key = keyOf(sent);
    this.#show(sent, isLate);
    const late = isLate ? undefined : setTimeout(() => this.#show(sent, true), usualAnswer);
    try {
      return await work();
    } finally {
      clearTimeout(late);
      this.running.next(new Map([...this.running.value].filter(([each]) => each !== key)));
      void this.#findMissed();
    }
  }

  #showOutcome(report: OrderReport): void {
    if (!this.#isDisposed) this.#sources.showOutcome(report);
  }

  /** A message replaces the one before: the user gets time to read each. */
  #showEarlierOutcome(sent: SentOrder, outcome: OrderOutcome | undefined): void {
    this.#end(sent, outcome);
    void this.#messages.run(() => {
      this.#showOutcome({ ...sent, outcome: outcome ?? 'missed', isEarlier: true });
      return this.#wait(readingTime);
    });
  }

  #show(sent: SentOrder, isLate: boolean): void {
    this.running.next(new Map([...this.running.value, [keyOf(sent), { isLate, request: sent.request }]]));
  }

  /** Undefined if there is no outcome in time. `waited`: milliseconds since the request was sent. */
  async #search(sent: SentOrder, waited: number): Promise<OrderOutcome | undefined> {
    const look = () => this.#untilRead(() => this.#look(sent));
    let outcome = await look();
    // Counted from the first answer: during an outage, the order may be on its way.
    const answered = Date.now();
    while (!outcome && Math.abs(Date.now() - answered) < doubtTime - waited) {
      await this.#wait(betweenLooks);
      outcome = await look();
    }
    return outcome;
  }

  async #look(sent: SentOrder): Promise<OrderOutcome | undefined> {
    const { accountId } = sent;
    const open = await this.#sources.hub.openedOrders(accountId);
    const outcome = await this.#outcomeOf(sent, open);
    if (outcome) return outcome;
    const ended = (await this.#ended(accountId)).filter(({ id }) => !open.some((each) => each.id === id));
    return this.#outcomeOf(sent, [...open, ...ended]);
  }

  /** Reading is idempotent, so it is retried until the account answers. */
  async #untilRead<Result>(read: () => Promise<Result>): Promise<Result> {
    while (!this.#isDisposed) {
      try {
        return await read();
      } catch (error) {
        this.#sources.log.exception('The outcome of an order is still unknown', error, 'OrderActions');
        await this.#wait(betweenLooks);
      }
    }
    // Signed out: there is nobody to notify.
    return new Promise(() => undefined);
  }

  /** Users may have sent equal orders, also in other tabs: each order belongs to one of them. */
  async #outcomeOf(sent: SentOrder, records: readonly TradeRecord[]): Promise<OrderOutcome | undefined> {
    await this.#written;
    const entries = (await this.#sources.journal.read()).filter(({ id, accountId }) => id !== sent.id && accountId === sent.accountId);
    const rivals = entries
      .filter(({ state }) => state !== 'ended')
      .sort((a, b) => (rankOf(a) < rankOf(b) ? -1 : 1))
      .map((each) => ({ request: each.request, isOpen: each.state === 'sent', isFirst: rankOf(each) < rankOf(sent) }));
    const placed = entries.flatMap(({ placedId }) => placedId ?? []);
    const isFree = ({ id }: TradeRecord): boolean => sent.request.type !== 'place' || !placed.includes(id);
    return outcomeOf(sent.request, records.filter(isFree), rivals);
  }

  /** A history that cannot be read may come later: it must not hold up what the list of open orders shows. */
  async #ended(accountId: string, since = brokerClock.now() - day): Promise<readonly TradeRecord[]> {
    const { hub, log } = this.#sources;
    try {
      return await hub.ordersHistory(accountId, new Date(since), new Date(brokerClock.now() + day));
    } catch (error) {
      log.exception('The history of orders cannot be read', error, 'OrderActions');
      return this.#closed(accountId);
    }
  }

  /** Another tab may have told the outcome, and after an hour nobody waits for it any more. */
  async #isOpen(sent: SentOrder): Promise<boolean> {
    return (await this.#sources.journal.read()).some(({ id, state }) => id === sent.id && state !== 'ended');
  }

  async #findMissed(): Promise<void> {
    for (const sent of this.#missed) {
      const { data } = this.#sources.orders.states.value;
      // An order that is being placed may look the same.
      if (data?.accountId !== sent.accountId || this.running.value.has(keyOf(sent))) continue;
      const { request } = sent;
      const isListed = request.type === 'place' || data.records.some(({ id }) => id === request.orderId);
      const outcome = await this.#outcomeOf(sent, isListed ? data.records : await this.#ended(sent.accountId));
      // A newer list may have shown it meanwhile.
      if (!outcome || !this.#missed.includes(sent)) continue;
      this.#missed = this.#missed.filter((each) => each !== sent);
      if (await this.#isOpen(sent)) this.#showEarlierOutcome(sent, outcome);
    }
  }

  /** `outcome`: undefined if it was not found in time. */
  #end(sent: SentOrder, outcome: OrderOutcome | undefined): void {
    const last: SentOrder = outcome
      ? { ...sent, state: 'ended', placedId: sent.request.type === 'place' ? outcome.orderId : undefined }
      : { ...sent, state: 'missed' };
    this.#write(last);
    if (!outcome) this.#missed = [...this.#missed, last];
  }

  #write(sent: SentOrder): void {
    this.#written = this.#sources.journal.write(sent);
  }
}
