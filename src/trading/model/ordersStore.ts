import { BehaviorSubject, filter, firstValueFrom, map, type Observable, Subscription, takeUntil, timer } from 'rxjs';
import type { AccountsService } from '../../accounts/model/accountsService';
import { mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { CustomState, type StateChange } from '../../core/state/customState';
import type { PartialList } from '../../core/wire/json';
import type { LiveProfits } from './liveProfits';
import { isOpen, type Portfolio, updatePortfolio } from './portfolio';
import { pairsOf } from './symbols/conversion';
import type { SymbolsService } from './symbols/symbolsService';
import { refusedLogin } from './tradingFailures';
import type { HubConnection, HubEvent, TradeRecord, TradingHub } from './tradingHub';

interface OrdersStoreSources {
  readonly accounts: Pick<AccountsService, 'figures'>;
  readonly hub: Pick<TradingHub, 'connection' | 'events' | 'openedOrders' | 'changeOrdersPeriod' | 'subscribeQuotes'>;
  readonly profits: Pick<LiveProfits, 'take'>;
  /** Milliseconds between two full lists of orders. */
  readonly ordersPeriod: (accountId: string) => Promise<number>;
  readonly symbols: Pick<SymbolsService, 'find' | 'categories'>;
  readonly log: Logger;
}

const noNames: ReadonlySet<string> = new Set();
/** Usually a minute: restarts take no longer. */
const maxDoubtedLists = 120;

/**
 * Open trades and pending orders of the active account, updated until sign-out. Keeps the last known state while the
 * connection is down.
 */
export class OrdersStore {
  readonly states = new BehaviorSubject(CustomState.initial<Portfolio>({ isLoading: true }));
  /** Whether the portfolio is current. */
  readonly isLive$ = new BehaviorSubject(false);
  /** False while the broker's list contains records that cannot be read: they may be trades. */
  readonly isWhole$ = new BehaviorSubject(true);

  /** Instruments with expanded groups, by list. */
  readonly expanded = { trades: new BehaviorSubject(noNames), orders: new BehaviorSubject(noNames) } as const;

  readonly #sources: OrdersStoreSources;
  readonly #subscriptions = new Subscription();
  #accountId: string | undefined;
  #isConnected = false;
  /** Empty lists since the latest figures of the account. If these contradict too many, they are outdated themselves. */
  #doubtedLists = 0;
  #quotes: { readonly key: string; readonly stop: () => void } | undefined;

  constructor(sources: OrdersStoreSources) {
    this.#sources = sources;
    this.#subscriptions.add(sources.hub.connection.subscribe(this.#onConnection));
    this.#subscriptions.add(sources.hub.events.subscribe(this.#onEvent));
    this.#subscriptions.add(sources.symbols.categories.subscribe(() => this.#followPrices()));
  }

  get accountId(): string | undefined {
    return this.#accountId;
  }

  find = (orderId: number): TradeRecord | undefined => this.states.value.data?.records.find(({ id }) => id === orderId);

  /** Reloads the lists. An error becomes part of the state; known data stays. */
  refresh = async (): Promise<void> => {
    const accountId = this.#accountId;
    if (accountId === undefined) return;
    const { hub, log } = this.#sources;
    if (!this.states.value.data) this.#change({ isLoading: true });
    try {
      const records = await hub.openedOrders(accountId);
      if (accountId !== this.#accountId) return;
      this.#takeList(accountId, records);
    } catch (error) {
      log.exception('Open orders cannot be loaded', error, 'OrdersStore');
      if (accountId === this.#accountId) this.#change({ isLoading: false, error: mapErrorToFailure(error) });
    }
    // A failed load is repaired by the next list that the broker sends.
    if (this.#isConnected) await this.#requestLists(accountId);
  };

  /** Resolves with the order when the account's list contains it; undefined after a timeout or if another account becomes active. */
  whenListed(accountId: string, orderId: number, wait: number): Promise<TradeRecord | undefined> {
    const found: Observable<TradeRecord | undefined> = this.states.pipe(
      map(() => ({ isOver: accountId !== this.#accountId, order: this.find(orderId) })),
      filter(({ isOver, order }) => isOver || order !== undefined),
      map(({ isOver, order }) => (isOver ? undefined : order)),
      takeUntil(timer(wait)),
    );
    return firstValueFrom(found, { defaultValue: undefined });
  }

  dispose(): void {
    this.#subscriptions.unsubscribe();
    this.#quotes?.stop();
    this.#accountId = undefined;
    this.states.complete();
    this.isLive$.complete();
    this.isWhole$.complete();
  }

  #onConnection = ({ accountId, state, message }: HubConnection): void => {
    if (accountId !== this.#accountId) this.#select(accountId);
    // Nothing is missed meanwhile.
    if (state === 'checking') return;
    const isConnected = state === 'connected';
    if (isConnected === this.#isConnected) {
      if (state === 'failed' && !this.states.value.data) this.#change({ isLoading: false, error: refusedLogin(message) });
      return;
    }
    this.#isConnected = isConnected;
    if (isConnected) void this.refresh();
    else this.isLive$.next(false);
  };

  #select(accountId: string | undefined): void {
    const { hub, profits, log } = this.#sources;
    const last = this.#accountId;
    this.#quotes?.stop();
    this.#quotes = undefined;
    if (last !== undefined) {
      hub.changeOrdersPeriod(last, 0).catch((error: unknown) => log.exception('Lists of orders go on', error, 'OrdersStore'));
    }
    this.#accountId = accountId;
    this.#isConnected = false;
    profits.take([]);
    this.expanded.trades.next(noNames);
    this.expanded.orders.next(noNames);
    this.isLive$.next(false);
    this.isWhole$.next(true);
    this.states.next(CustomState.initial({ isLoading: accountId !== undefined }));
  }

  #onEvent = (event: HubEvent): void => {
    if (event.accountId !== this.#accountId) return;
    if (event.type === 'figures') this.#doubtedLists = 0;
    if (event.type === 'orders') this.#takeList(event.accountId, event.orders);
    if (!this.states.value.data) return;
    if (event.type === 'orderAdded') this.#merge([event.order]);
    if (event.type === 'ordersUpdated') this.#merge(event.orders);
    if (event.type === 'orderDeleted') this.#merge([event.order]);
  };

  /** Replaces changed records and appends new ones. The portfolio leaves out those that have ended. */
  #merge(changed: readonly TradeRecord[]): void {
    const byId = new Map((this.states.value.data?.records ?? []).map((record) => [record.id, record]));
    for (const record of changed) byId.set(record.id, record);
    this.#take([...byId.values()].filter(isOpen), changed);
  }

  #takeList(accountId: string, records: PartialList<TradeRecord>): void {
    const hasTrades = this.#sources.accounts.figures(accountId).value?.volume.gt(0);
    // After a restart of the trading server, its lists are empty for some seconds: until then the known trades stay.
    if (records.length === 0 && !records.failures && hasTrades && this.#doubtedLists++ < maxDoubtedLists) return;
    this.#doubtedLists = 0;
    this.isWhole$.next(!records.failures);
    this.#take(records);
    this.isLive$.next(this.#isConnected);
  }

  #take(records: readonly TradeRecord[], sent = records): void {
    if (this.#accountId === undefined) return;
    const last = this.states.value;
    const data = updatePortfolio(last.data, this.#accountId, records);
    this.#sources.profits.take(records, sent);
    if (data === last.data && !last.isLoading && last.error === undefined) return;
    this.#change({ isLoading: false, data });
    this.#followPrices();
  }

  /** Instruments may be loaded after the orders. Then the pairs that convert their profits are known. */
  #followPrices(): void {
    const { hub, symbols } = this.#sources;
    const { trades = [], orders = [] } = this.states.value.data ?? {};
    const held = [...new Set([...trades, ...orders].map(({ symbol }) => symbol))];
    const rates = held.flatMap((name) => pairsOf(symbols.find(name)?.conversion));
    const names = [...new Set([...held, ...rates])].sort();
    const key = names.join(' ');
    if (key === (this.#quotes?.key ?? '')) return;
    this.#quotes?.stop();
    this.#quotes = names.length > 0 ? { key, stop: hub.subscribeQuotes('portfolio', names) } : undefined;
  }

  async #requestLists(accountId: string): Promise<void> {
    const { hub, ordersPeriod, log } = this.#sources;
    try {
      const period = await ordersPeriod(accountId);
      if (accountId === this.#accountId) await hub.changeOrdersPeriod(accountId, period);
    } catch (error) {
      log.exception('Lists of orders do not come', error, 'OrdersStore');
    }
  }

  #change(change: StateChange<Portfolio>): void {
    if (!this.#subscriptions.closed) this.states.next(this.states.value.copyWith(change));
  }
}
