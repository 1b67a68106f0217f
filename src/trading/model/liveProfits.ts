import type { FloatingProfit } from '../../accounts/model/floatingProfit';
import { type Decimal, decimal, round, sum, zero } from '../../core/decimal';
import { groupBy } from '../../core/groupBy';
import { Charges } from './charges';
import { closingPrice, profitOf, sideOf } from './orderRules';
import { isTrade } from './portfolio';
import { bidOf } from './priceStream';
import type { Quote, QuoteBook } from './quotes/quoteBook';
import { type Conversion, rateOf } from './symbols/conversion';
import type { TradeRecord } from './tradingHub';

/** A trade by id, all trades of an instrument by name, or all trades. */
export type ProfitKey = number | string;
const allTrades = '';

interface Valuation {
  readonly contract: Decimal;
  readonly conversion: Conversion;
}

interface Group {
  trades: readonly TradeRecord[];
  stopReading?: () => void;
  /** The live quote on screen: rendering is throttled, so there may be a newer one. */
  quote?: Quote | undefined;
  /** Since when the broker's profits do not match that quote. */
  doubtedAt?: number | undefined;
}

interface OpenTrade {
  readonly trade: TradeRecord;
  readonly charges: Charges;
}

/** Calculates what a trade has won or lost by its price. */
type Valuer = (trade: TradeRecord) => Decimal;

/** Milliseconds by which the broker's profits may be ahead of its quotes. A quote that they contradict for longer is stale. */
const longestDoubt = 800;

/**
 * Profits of open trades, with swaps and commission. An instrument with readers has its price on screen: its profits are
 * calculated from that price and the charges, so that both always match. For all others, and while there is no live price, they
 * are the broker's figures. Notifies only readers whose figure has changed.
 */
export class LiveProfits {
  readonly total: FloatingProfit = {
    read: () => this.read(allTrades),
    subscribe: (onChange) => this.subscribe(allTrades, onChange),
  };

  readonly #profits = new Map<ProfitKey, Decimal>();
  readonly #groups = new Map<string, Group>();
  readonly #readers = new Map<ProfitKey, Set<() => void>>();
  readonly #open = new Map<number, OpenTrade>();
  #isTotalDue = false;
  readonly #quotes: Pick<QuoteBook, 'read' | 'subscribe'>;
  readonly #valuation: (symbol: string) => Valuation | undefined;

  constructor(quotes: Pick<QuoteBook, 'read' | 'subscribe'>, valuation: (symbol: string) => Valuation | undefined) {
    this.#quotes = quotes;
    this.#valuation = valuation;
  }

  read = (key: ProfitKey): Decimal | undefined => this.#profits.get(key);

  /** Profit of closing a part of a trade. */
  readPart = (id: number, volume: Decimal): Decimal | undefined => {
    const profit = this.read(id);
    const open = this.#open.get(id);
    if (!profit || !open || volume.eq(open.trade.volume)) return profit;
    const { trade, charges } = open;
    const share = (amount: Decimal): Decimal => amount.times(volume).div(trade.volume);
    const value = this.#valuer(trade.symbol, this.#quotes.read(trade.symbol));
    if (!value || !charges.amount) return share(profit);
    const digits = this.#valuation(trade.symbol)?.conversion.digits ?? 2;
    return value({ ...trade, volume }).plus(round(share(charges.amount), digits));
  };

  /** Swaps and commission of a trade. Until they are certain: what its profit and the result of the price differ by. */
  readCharges = (id: number): Decimal | undefined => {
    const { trade, charges } = this.#open.get(id) ?? {};
    const value = trade && this.#valuer(trade.symbol, this.#quotes.read(trade.symbol));
    return charges?.amount ?? (value && this.read(id)?.minus(value(trade)));
  };

  /** Replaces the open trades. `sent`: records that have just arrived, whose profits are current. */
  take(records: readonly TradeRecord[], sent: readonly TradeRecord[] = records): void {
    const isSent = new Set(sent);
    const open = records.filter(isTrade);
    const groups = groupBy(open, ({ symbol }) => symbol);
    for (const [symbol, group] of this.#groups) {
      if (groups.has(symbol)) continue;
      group.stopReading?.();
      this.#groups.delete(symbol);
      this.#profits.delete(symbol);
    }
    const ids = new Set(open.map(({ id }) => id));
    for (const id of this.#open.keys()) {
      if (ids.has(id)) continue;
      this.#open.delete(id);
      this.#profits.delete(id);
    }
    for (const trade of open) {
      // A record of its own tells that the trade has changed: perhaps a part was closed, which takes its share, or a swap booked.
      const hasChanged = sent !== records && isSent.has(trade);
      const charges = hasChanged ? undefined : this.#open.get(trade.id)?.charges;
      this.#open.set(trade.id, { trade, charges: charges ?? new Charges() });
    }
    for (const [symbol, trades] of groups) {
      const group = this.#groups.get(symbol) ?? { trades };
      group.trades = trades;
      this.#groups.set(symbol, group);
      const sentProfit = (trade: TradeRecord) => (isSent.has(trade) ? trade.profit : (this.#profits.get(trade.id) ?? trade.profit));
      const quote = this.#quotes.read(symbol);
      const value = this.#valuer(symbol, quote);
      if (!value) delete group.quote;
      for (const trade of trades) if (value && isSent.has(trade)) this.#open.get(trade.id)?.charges.learnProfit(trade.profit, value(trade));
      const shown = !group.quote || group.quote === quote ? value : this.#valuer(symbol, group.quote);
      this.#write(symbol, trades, (shown && this.#matching(group, shown, sentProfit)) ?? sentProfit);
      this.#watch(symbol);
    }
    this.#total();
  }

  subscribe(key: ProfitKey, onChange: () => void): () => void {
    const readers = this.#readers.get(key) ?? new Set();
    this.#readers.set(key, readers.add(onChange));
    this.#watchFor(key);
    return () => {
      readers.delete(onChange);
      if (readers.size === 0 && this.#readers.get(key) === readers) this.#readers.delete(key);
      this.#watchFor(key);
    };
  }

  dispose(): void {
    for (const { stopReading } of this.#groups.values()) stopReading?.();
    this.#groups.clear();
  }

  #watchFor(key: ProfitKey): void {
    const symbols = key === allTrades ? this.#groups.keys() : [typeof key === 'string' ? key : this.#open.get(key)?.trade.symbol];
    for (const symbol of symbols) this.#watch(symbol);
  }

  /** Follows an instrument's price only while one of its figures has readers. */
  #watch(symbol: string | undefined): void {
    const group = symbol === undefined ? undefined : this.#groups.get(symbol);
    if (!group || symbol === undefined) return;
    const isRead = this.#readers.has(allTrades) || this.#readers.has(symbol) || group.trades.some(({ id }) => this.#readers.has(id));
    if (isRead && !group.stopReading) {
      group.stopReading = this.#quotes.subscribe(symbol, () => this.#revalue(symbol, group));
      this.#revalue(symbol, group);
    } else if (!isRead) {
      group.stopReading?.();
      delete group.stopReading;
    }
  }

  /** Profits at the price on screen; undefined if it is stale. */
  #matching(group: Group, value: Valuer, sentProfit: Valuer): Valuer | undefined {
    if (!group.stopReading) return undefined;
    const profits = new Map(group.trades.map((trade) => [trade, this.#withCharges(trade, value) ?? sentProfit(trade)]));
    const matches = [...profits].every(([trade, profit]) => profit.eq(sentProfit(trade)));
    const now = performance.now();
    group.doubtedAt = matches ? undefined : (group.doubtedAt ?? now);
    return now - (group.doubtedAt ?? now) > longestDoubt ? undefined : (trade) => profits.get(trade) ?? sentProfit(trade);
  }

  #revalue(symbol: string, group: Group): void {
    const quote = this.#quotes.read(symbol);
    const value = this.#valuer(symbol, quote);
    group.quote = value && quote;
    if (!value) return;
    group.doubtedAt = undefined;
    this.#write(symbol, group.trades, (trade) => {
      this.#open.get(trade.id)?.charges.learnResult(value(trade));
      return this.#withCharges(trade, value) ?? this.#profits.get(trade.id) ?? trade.profit;
    });
    this.#totalSoon();
  }

  /** Undefined until the charges are known: then the broker's figure counts. */
  #withCharges(trade: TradeRecord, value: Valuer): Decimal | undefined {
    const charges = this.#open.get(trade.id)?.charges.amount;
    return charges && value(trade).plus(charges);
  }

  /** Returns a function that calculates the result of a price; undefined if a price is missing. */
  #valuer(symbol: string, quote: Quote | undefined): Valuer | undefined {
    const valuation = this.#valuation(symbol);
    // Prices from the instrument list may be old; the broker's figure is newer.
    if (!quote?.time || !valuation) return undefined;
    const rate = rateOf(valuation.conversion, bidOf(this.#quotes));
    if (!rate) return undefined;
    const prices = { bid: decimal(quote.bid), ask: decimal(quote.ask) };
    return ({ type, price, volume }) => {
      const side = sideOf(type);
      return side ? profitOf(side, price, closingPrice(side, prices), volume, valuation.contract, rate) : zero;
    };
  }

  #write(symbol: string, trades: readonly TradeRecord[], profitOfTrade: (trade: TradeRecord) => Decimal): void {
    for (const trade of trades) this.#set(trade.id, profitOfTrade(trade));
    this.#set(symbol, sum(trades.map(({ id }) => this.#profits.get(id) ?? zero)));
  }

  /** Once for all prices that have changed together. */
  #totalSoon(): void {
    if (this.#isTotalDue) return;
    this.#isTotalDue = true;
    queueMicrotask(() => {
      this.#isTotalDue = false;
      this.#total();
    });
  }

  #total(): void {
    const symbols = [...this.#groups.keys()];
    this.#set(allTrades, symbols.length > 0 ? sum(symbols.map((symbol) => this.#profits.get(symbol) ?? zero)) : undefined);
  }

  #set(key: ProfitKey, profit: Decimal | undefined): void {
    const last = this.#profits.get(key);
    if (last === profit || (profit && last?.eq(profit))) return;
    if (profit) this.#profits.set(key, profit);
    else this.#profits.delete(key);
    for (const reader of this.#readers.get(key) ?? []) reader();
  }
}
