import type { BehaviorSubject, Observable } from 'rxjs';
import type { AccountEvent } from '../../accounts/model/account';
import type { LinkStatus } from '../../backend/hub/hubLink';
import { ServiceKey } from '../../core/container';
import type { Decimal } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import type { PartialList } from '../../core/wire/json';

export const tradeTypes = ['buy', 'sell', 'buyLimit', 'sellLimit', 'buyStop', 'sellStop', 'balance', 'credit'] as const;
export type TradeType = (typeof tradeTypes)[number];

export const tradeRecordStates = ['openNormal', 'openRemand', 'openRestored', 'closedNormal', 'closedPart', 'closedBy', 'deleted'] as const;
export type TradeRecordState = (typeof tradeRecordStates)[number];

/** An open trade, a pending order or a closed record, as the trading server reports it. */
export interface TradeRecord {
  readonly id: number;
  readonly openTime: Date;
  readonly closeTime: Date | undefined;
  readonly symbol: string;
  readonly type: TradeType;
  readonly state: TradeRecordState;
  readonly volume: Decimal;
  readonly digits: number | undefined;
  /** Opening price, or the price that a pending order waits for. */
  readonly price: Decimal;
  readonly closePrice: Decimal | undefined;
  readonly stopLoss: Decimal | undefined;
  readonly takeProfit: Decimal | undefined;
  readonly comment: string;
  /** In the account's unit. */
  readonly profit: Decimal;
}

export interface NewOrder {
  readonly type: Exclude<TradeType, 'balance' | 'credit'>;
  readonly symbol: string;
  readonly volume: Decimal;
  /** Missing for market orders. */
  readonly price?: Decimal | undefined;
  readonly stopLoss?: Decimal | undefined;
  readonly takeProfit?: Decimal | undefined;
}

export interface OrderChange {
  readonly orderId: number;
  readonly price: Decimal;
  readonly stopLoss?: Decimal | undefined;
  readonly takeProfit?: Decimal | undefined;
}

export interface LiveCandle {
  readonly time: Date;
  readonly open: number;
  readonly high: number;
  readonly low: number;
  readonly close: number;
  readonly volume: number;
}

/** Messages of the trading server. Each contains the account whose connection received it. */
export type HubEvent =
  | AccountEvent
  | ({ readonly accountId: string } & (
      | { readonly type: 'orders'; readonly orders: PartialList<TradeRecord> }
      | { readonly type: 'orderAdded' | 'orderDeleted'; readonly order: TradeRecord }
      | { readonly type: 'ordersUpdated'; readonly orders: readonly TradeRecord[] }
      | { readonly type: 'candles'; readonly symbol: string; readonly period: number; readonly candles: readonly LiveCandle[] }
    ));

export const isAccountEvent = (event: HubEvent): event is AccountEvent => event.type === 'figures' || event.type === 'account';

export interface HubConnection {
  readonly accountId: string | undefined;
  readonly state: LinkStatus;
  /** Reason for the refused login. */
  readonly message?: L10NMessage;
}

/** Subscriptions that the trading server refuses for now: instruments, and candles as instrument and minutes. */
export interface Withheld {
  readonly quotes: ReadonlySet<string>;
  readonly candles: ReadonlySet<string>;
}

/**
 * The broker's trading servers, with one connection per trading account. Calls run in sequence and are never retried
 * automatically.
 */
export interface TradingHub {
  /** Connection of the active account. */
  readonly connection: BehaviorSubject<HubConnection>;
  readonly withheld: BehaviorSubject<Withheld>;
  /** Instruments whose price has arrived since they were subscribed. All other prices on screen are stale. */
  readonly live: BehaviorSubject<ReadonlySet<string>>;
  readonly events: Observable<HubEvent>;

  /** The user waits for the connection: a lost one is replaced without a pause. */
  hurry(accountId: string): void;
  openedOrders(accountId: string): Promise<PartialList<TradeRecord>>;
  ordersHistory(accountId: string, from: Date, to: Date): Promise<PartialList<TradeRecord>>;
  /** Milliseconds between two full lists of orders; 0 stops them. */
  changeOrdersPeriod(accountId: string, frequency: number): Promise<void>;

  /** Resolves with the new order's id. Rejects with `OrderAnswerLostFailure` if there was no readable response. */
  placeOrder(accountId: string, order: NewOrder): Promise<number>;
  modifyOrder(accountId: string, change: OrderChange): Promise<void>;
  deleteOrder(accountId: string, orderId: number): Promise<void>;
  closeOrder(accountId: string, orderId: number, volume: Decimal): Promise<void>;

  /** Subscribes to prices until the returned function is called. They arrive in `QuoteBook`. `reason` names the screen. */
  subscribeQuotes(reason: string, symbols: readonly string[]): () => void;
  /** Subscribes to the running candle until the returned function is called. It arrives as `candles` events. */
  subscribeCandles(symbol: string, period: number): () => void;
}

export const TradingHubKey = new ServiceKey<TradingHub>('TradingHub');
