import type { Trade, TradingAccount } from './accounts';
import type { Instrument } from './instruments';

/** A trading event that triggers a notification. */
export interface TradingEvent {
  readonly kind: 'marginCall' | 'stopOut' | 'stopLoss' | 'takeProfit' | 'filled';
  readonly account: TradingAccount;
  /** Missing for a margin call. */
  readonly trade?: Trade;
}

export type RecordChange = 'TradeOrderAdded' | 'TradeOrderUpdated' | 'TradeOrderDeleted' | 'BalanceUpdated';

export interface MarketEvents {
  trading: [TradingEvent];
  /** Trades, orders or money records of an account changed, and its figures with them. */
  records: [TradingAccount, RecordChange, readonly Trade[]];
  /** Figures changed without a record: leverage, level type. */
  figures: [TradingAccount];
  /** Enabled, read-only or archived changed. */
  account: [TradingAccount];
  /** Markets opened, closed or changed their trade mode. */
  hours: [readonly Instrument[]];
  /** Once a second, after the orders were checked. */
  second: [];
}
