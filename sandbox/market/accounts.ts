import type { Big } from 'big.js';
import type { Rate } from './rates';

export type AccountType = 'ecn' | 'stp' | 'mini' | 'pro' | 'premier' | 'cent';

export const tradeType = { buy: 0, sell: 1, buyLimit: 2, sellLimit: 3, buyStop: 4, sellStop: 5, balance: 6, credit: 7 } as const;
export type TradeType = (typeof tradeType)[keyof typeof tradeType];

export const tradeState = { open: 0, closed: 3, closedPart: 4, deleted: 6 } as const;
type TradeState = (typeof tradeState)[keyof typeof tradeState];

/** An open trade, a pending order, or a finished record. Immutable. */
export interface Trade {
  readonly id: number;
  /** Empty for money records. */
  readonly symbol: string;
  readonly type: TradeType;
  readonly state: TradeState;
  readonly lots: Big;
  /** Open price, or the trigger price of a pending order. */
  readonly price: Big;
  /** 0 = none. */
  readonly stopLoss: Big;
  readonly takeProfit: Big;
  readonly comment: string;
  /** Milliseconds since 1970. */
  readonly openedAt: number;
  readonly closedAt?: number;
  readonly closePrice?: Big;
  /** Final result of a closed trade, amount of a money record; 0 while open. */
  readonly profit: Big;
  /** Swaps and commission booked so far, in the account's unit; missing = none. */
  readonly charges?: Big;
  /** Value of the quote currency in USD at the opening. */
  readonly rate: Rate;
  /** Whether the trade began as a pending order. */
  readonly wasPending?: boolean;
  /** Hidden from the client before this time. */
  readonly shownAt?: number;
}

export interface TradingAccount {
  readonly id: string;
  readonly number: string;
  readonly clientId: string;
  readonly serverId: '1' | '2';
  readonly live: boolean;
  readonly type: AccountType;
  readonly group: string;
  readonly currency: string;
  leverage: number;
  enabled: boolean;
  readOnly: boolean;
  isArchived: boolean;
  isPrimary: boolean;
  balance: Big;
  /** Open trades and pending orders. */
  open: readonly Trade[];
  /** Closed trades, deleted orders and money records, in the order of their end. */
  ended: readonly Trade[];
}

export const isTrade = ({ type }: Pick<Trade, 'type'>): boolean => type === tradeType.buy || type === tradeType.sell;
export const isBuying = ({ type }: Pick<Trade, 'type'>): boolean =>
  type === tradeType.buy || type === tradeType.buyLimit || type === tradeType.buyStop;
