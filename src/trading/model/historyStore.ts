import { BehaviorSubject, Subscription } from 'rxjs';
import { brokerClock } from '../../core/brokerClock';
import { mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { CustomState, type StateChange } from '../../core/state/customState';
import { type ClosedTrade, type HistoryDay, hasCloseTime, historyDays, isClosedTrade } from './historyDays';
import { refusedLogin } from './tradingFailures';
import type { HubConnection, HubEvent, TradeRecord, TradingHub } from './tradingHub';

export interface History {
  readonly accountId: string;
  readonly trades: readonly ClosedTrade[];
  readonly days: readonly HistoryDay[];
}

const reach = 90 * 86_400_000;

/** Closed trades of the active account from the last 90 days, updated until sign-out. */
export class HistoryStore {
  readonly states = new BehaviorSubject(CustomState.initial<History>({ isLoading: true }));
  /** False if the broker's history contains records that cannot be read. */
  readonly isWhole$ = new BehaviorSubject(true);

  readonly #hub: Pick<TradingHub, 'connection' | 'events' | 'ordersHistory'>;
  readonly #log: Logger;
  readonly #subscriptions = new Subscription();
  /** Closed during the request: its response may not include them. */
  #closedMeanwhile: readonly TradeRecord[] = [];
  #accountId: string | undefined;
  #isConnected = false;

  constructor(hub: Pick<TradingHub, 'connection' | 'events' | 'ordersHistory'>, log: Logger) {
    this.#hub = hub;
    this.#log = log;
    this.#subscriptions.add(hub.connection.subscribe(this.#onConnection));
    this.#subscriptions.add(hub.events.subscribe(this.#onEvent));
  }

  find = (orderId: number): ClosedTrade | undefined => this.states.value.data?.trades.find(({ id }) => id === orderId);

  refresh = async (): Promise<void> => {
    const accountId = this.#accountId;
    if (accountId === undefined) return;
    if (!this.states.value.data) this.#change({ isLoading: true });
    this.#closedMeanwhile = [];
    try {
      const now = brokerClock.now();
      // One day ahead, in case the clocks differ.
      const records = await this.#hub.ordersHistory(accountId, new Date(now - reach), new Date(now + 86_400_000));
      if (accountId !== this.#accountId) return;
      this.isWhole$.next(!records.failures);
      this.#show(accountId, [...records, ...this.#closedMeanwhile]);
    } catch (error) {
      this.#log.exception('The history cannot be loaded', error, 'HistoryStore');
      if (accountId === this.#accountId) this.#change({ isLoading: false, error: mapErrorToFailure(error) });
    }
  };

  /** The device may be in another time zone now. */
  regroup(): void {
    const { data } = this.states.value;
    if (data) this.#show(data.accountId, data.trades);
  }

  dispose(): void {
    this.#subscriptions.unsubscribe();
    this.#accountId = undefined;
    this.states.complete();
    this.isWhole$.complete();
  }

  #onConnection = ({ accountId, state, message }: HubConnection): void => {
    if (accountId !== this.#accountId) {
      this.#accountId = accountId;
      this.#isConnected = false;
      this.isWhole$.next(true);
      this.states.next(CustomState.initial({ isLoading: accountId !== undefined }));
    }
    // Nothing is missed meanwhile.
    if (state === 'checking') return;
    const wasConnected = this.#isConnected;
    this.#isConnected = state === 'connected';
    if (this.#isConnected && !wasConnected) void this.refresh();
    if (state === 'failed' && !this.states.value.data) this.#change({ isLoading: false, error: refusedLogin(message) });
  };

  #onEvent = (event: HubEvent): void => {
    if (event.accountId !== this.#accountId) return;
    if (event.type !== 'ordersUpdated' && event.type !== 'orderDeleted') return;
    const closed = (event.type === 'ordersUpdated' ? event.orders : [event.order]).filter(isClosedTrade);
    if (closed.length === 0) return;
    this.#closedMeanwhile = [...this.#closedMeanwhile, ...closed];
    const { data } = this.states.value;
    if (data) this.#show(data.accountId, [...data.trades, ...closed]);
  };

  #show(accountId: string, records: readonly TradeRecord[]): void {
    const byId = new Map(records.filter(isClosedTrade).map((record) => [record.id, record]));
    const trades = [...byId.values()].filter((record): record is ClosedTrade => {
      if (hasCloseTime(record)) return true;
      this.#log.warning(() => `trade ${record.id} is closed but has no time`, 'HistoryStore');
      return false;
    });
    this.#change({ isLoading: false, data: { accountId, trades, days: historyDays(trades, this.states.value.data?.days) } });
  }

  #change(change: StateChange<History>): void {
    if (!this.#subscriptions.closed) this.states.next(this.states.value.copyWith(change));
  }
}
