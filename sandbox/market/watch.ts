/*
 * Goes through each account once per look: first its trades and orders one by one, then its
 * margin, so that the margin reflects fills and closings of the same pass. Changes go through the
 * TradeBook, which announces the records, while the events about their cause are sent from here.
 * Two collections remember the last margin level and the margin calls between looks; they are
 * cleared for an account without open trades, and for all by forget.
 */
import type { Big } from 'big.js';
import { isBuying, isTrade, type Trade, type TradingAccount, tradeType } from './accounts';
import type { Quote } from './feed';
import { closingPrice, type Figures, marginCallLevel, marginOf } from './figures';
import type { Instrument } from './instruments';
import type { Desk, TradeBook } from './tradeBook';

/** Fill price of a pending order, or undefined while it has to wait. */
function fillPrice({ type, price }: Trade, { bid, ask }: Quote): Big | undefined {
  // Limit orders fill at their own price even if the market is already better; stop orders fill at
  // the market, which may be worse. Buying compares the ask, selling the bid.
  if (type === tradeType.buyLimit) return ask.lte(price) ? price : undefined;
  if (type === tradeType.buyStop) return ask.gte(price) ? ask : undefined;
  if (type === tradeType.sellLimit) return bid.gte(price) ? price : undefined;
  return bid.lte(price) ? bid : undefined;
}

/** Whether stop loss or take profit is reached, and the closing price. */
function stopAt(trade: Trade, quote: Quote): { kind: 'stopLoss' | 'takeProfit'; price: Big } | undefined {
  const { stopLoss, takeProfit } = trade;
  const price = closingPrice(trade, quote);
  // A level of 0 means that none is set. Without this test, the stop loss of a sell trade would be
  // reached at any price.
  const isReached = (level: Big, below: boolean) => level.gt(0) && (below ? price.lte(level) : price.gte(level));
  // A stop loss closes at the market price, so a jump costs more: a buy trade with a stop at 1.07
  // and a bid of 1.069 closes at 1.069. A take profit closes at exactly its level.
  if (isReached(stopLoss, isBuying(trade))) return { kind: 'stopLoss', price };
  return isReached(takeProfit, !isBuying(trade)) ? { kind: 'takeProfit', price: takeProfit } : undefined;
}

/** The margin call ends at this higher level (hysteresis): otherwise prices around the limit would trigger it every few seconds. */
const calmLevel = marginCallLevel * 1.1;

/** Checks all orders once a second: fills, stops, margin call and stop-out. */
export class Watch {
  readonly #desk: Desk;
  readonly #book: TradeBook;
  readonly #levels = new Map<string, Figures['levelType']>();
  /** Accounts already notified of their margin call. */
  readonly #called = new Set<string>();

  constructor(desk: Desk, book: TradeBook) {
    this.#desk = desk;
    this.#book = book;
  }

  look(): void {
    for (const account of this.#desk.ledger.accounts) {
      // The loop keeps the array it started with, as the TradeBook replaces account.open instead
      // of editing it. Closing a trade therefore skips no other, and an order filled now has its
      // stops checked in the next look.
      for (const trade of account.open) this.#lookAt(account, trade);
      if (account.open.some(isTrade)) this.#checkMargin(account);
      else this.#settle(account);
    }
  }

  forget(): void {
    this.#levels.clear();
    this.#called.clear();
  }

  #lookAt(account: TradingAccount, trade: Trade): void {
    if (trade.shownAt !== undefined) {
      // A trade shown now is checked for stops from the next look on.
      if (trade.shownAt <= this.#desk.time) this.#book.show(account, trade);
      return;
    }
    const instrument = this.#desk.find(trade.symbol);
    if (!instrument || this.#desk.sessions.status(instrument) !== 'open' || !this.#desk.hasQuotes(instrument)) return;
    const quote = this.#desk.quote(trade.symbol);
    if (!isTrade(trade)) {
      const price = fillPrice(trade, quote);
      if (price) this.#fill(account, trade, price, instrument);
      return;
    }
    const stop = stopAt(trade, quote);
    if (stop) this.#desk.events.emit('trading', { kind: stop.kind, account, trade: this.#book.close(account, trade, stop.price) });
  }

  #fill(account: TradingAccount, order: Trade, price: Big, instrument: Instrument): void {
    const rate = this.#desk.rate(instrument.currency, account.currency);
    const margin = marginOf({ price, lots: order.lots, rate }, instrument, account.leverage);
    // The margin is that of the order's fill price. Exactly as much as is free still suffices;
    // above it the order is dropped, not kept waiting.
    if (margin.gt(this.#desk.figures(account).free)) this.#book.drop(account, order, 'no money');
    else this.#desk.events.emit('trading', { kind: 'filled', account, trade: this.#book.fill(account, order, price, rate) });
  }

  #checkMargin(account: TradingAccount): void {
    const { level, levelType } = this.#desk.figures(account);
    const before = this.#levels.get(account.id) ?? 0;
    this.#levels.set(account.id, levelType);
    // Figures are announced only when the level type changes, not every second.
    if (levelType !== before) this.#desk.events.emit('figures', account);
    // Between the two limits the account stays marked, so a level that hovers around the margin
    // call is reported once.
    if (level.gt(calmLevel)) this.#called.delete(account.id);
    if (levelType > 0 && !this.#called.has(account.id)) {
      this.#called.add(account.id);
      this.#desk.events.emit('trading', { kind: 'marginCall', account });
    }
    // Comes after the margin call, so a fall straight to level 2 reports both, in this order.
    if (levelType === 2) this.#stopOut(account);
  }

  /** Closes the trade with the largest loss; the next second checks again. */
  #stopOut(account: TradingAccount): void {
    const [worst] = account.open
      .filter(isTrade)
      .map((trade) => ({ trade, price: closingPrice(trade, this.#desk.quote(trade.symbol)), profit: this.#desk.profit(trade) }))
      .sort((a, b) => a.profit.cmp(b.profit));
    if (!worst) return;
    const trade = this.#book.close(account, worst.trade, worst.price, { comment: 'stop out' });
    this.#desk.events.emit('trading', { kind: 'stopOut', account, trade });
    // After the last trade the balance is settled at once instead of a second later.
    if (!account.open.some(isTrade)) this.#settle(account);
  }

  /** Negative balance protection: clients cannot lose more than the account held. */
  #settle(account: TradingAccount): void {
    this.#levels.delete(account.id);
    this.#called.delete(account.id);
    // Waits until no trade is open, as remaining trades can still change the result. A balance of
    // -50 gets a record of +50 and ends at 0.
    if (account.balance.lt(0)) this.#desk.ledger.book(account, account.balance.neg(), 'negative balance');
  }
}
