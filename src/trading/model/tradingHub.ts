import type { BehaviorSubject, Observable } from 'rxjs';
import type { AccountEvent } from '../../accounts/model/account';
import type { LinkStatus } from '../../backend/hub/hubLink';
import { ServiceKey } from '../../core/container';
import type { Decimal } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';

export const tradeTypes = ['buy', 'sell', 'buyLimit', 'sellLimit', 'buyStop', 'sellStop', 'balance', 'credit'] as const;
export type TradeType = (typeof tradeTypes)[number];

export const tradeRecordStates = ['openNormal', 'openRemand', 'openRestored', 'closedNormal', 'closedPart', 'closedBy', 'deleted'] as const;
export type TradeRecordState = (typeof tradeRecordStates)[number];

/** An open trade, a pending order or something that ended, as the trading server reports it. */
export interface TradeRecord {
  readonly id: number;
  readonly openTime: Date;
  readonly closeTime: Date | undefined;
  readonly symbol: string;
  readonly type: TradeType;
  readonly state: TradeRecordState;
  readonly volume: Decimal;
  readonly digits: number | undefined;
  /** Open price, or the price that a pending order waits for. */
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
  /** Left out for orders at the market's price. */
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

/** What the trading server tells by itself. Every event names the account whose connection brought it. */
export type HubEvent =
  | AccountEvent
  | ({ readonly accountId: string } & (
      | { readonly type: 'orders'; readonly orders: readonly TradeRecord[] }
      | { readonly type: 'orderAdded' | 'orderDeleted'; readonly order: TradeRecord }
      | { readonly type: 'ordersUpdated'; readonly orders: readonly TradeRecord[] }
      | { readonly type: 'balance'; readonly order: TradeRecord }
      | { readonly type: 'group'; readonly currency: string; readonly marginCall: number; readonly marginStopout: number }
      | { readonly type: 'rates'; readonly symbol: string; readonly period: number; readonly candles: readonly LiveCandle[] }
    ));

export const isAccountEvent = (event: HubEvent): event is AccountEvent => event.type === 'figures' || event.type === 'account';

export interface HubConnection {
  readonly accountId: string | undefined;
  readonly state: LinkStatus;
  /** What the login was refused with. */
  readonly message?: L10NMessage;
}

/** What the trading server refuses to send for now, of all that screens hold: instruments, and candles as instrument and minutes. */
export interface Withheld {
  readonly quotes: ReadonlySet<string>;
  readonly candles: ReadonlySet<string>;
}

/** The broker's trading server, one connection for each trading account. Calls go out one after another and are never repeated by themselves. */
export interface TradingHub {
  /** The link of the selected account. */
  readonly connection: BehaviorSubject<HubConnection>;
  /** What is shown of it stands still. */
  readonly withheld: BehaviorSubject<Withheld>;
  readonly events: Observable<HubEvent>;

  openedOrders(accountId: string): Promise<readonly TradeRecord[]>;
  ordersHistory(accountId: string, from: Date, to: Date): Promise<readonly TradeRecord[]>;
  /** Milliseconds between two complete lists of orders; 0 stops them. */
  changeOrdersPeriod(accountId: string, frequency: number): Promise<void>;

  /** Resolves with the new order's id. Fails with an OrderUnknownFailure when the connection broke before the answer. */
  placeOrder(accountId: string, order: NewOrder): Promise<number>;
  modifyOrder(accountId: string, change: OrderChange): Promise<void>;
  deleteOrder(accountId: string, orderId: number): Promise<void>;
  closeOrder(accountId: string, orderId: number, volume: Decimal): Promise<void>;

  /** Prices of the selected account's server flow into the QuoteBook until the returned function is called. `reason` names the screen. */
  subscribeQuotes(reason: string, symbols: readonly string[]): () => void;
  /** The running candle as 'rates' events until the returned function is called. */
  subscribeRates(symbol: string, period: number): () => void;
}

export const TradingHubKey = new ServiceKey<TradingHub>('TradingHub');
