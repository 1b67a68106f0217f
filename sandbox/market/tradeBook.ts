/*
 * Keeps the life of a trade or order consistent: it is opened, perhaps shown later, changed,
 * filled or charged, and finally dropped or closed. Records are never edited in place; a changed
 * copy replaces the old one, and the account gets a new array, so a loop over the earlier array is
 * not disturbed. The account is updated before the event goes out, so listeners see the new state.
 * Charges collect on the trade and reach the balance only when it closes. Whether an order is
 * allowed or affordable is not checked here.
 */
import type { EventEmitter } from 'node:events';
import { Big } from 'big.js';
import { isBuying, isTrade, type Trade, type TradingAccount, tradeState, tradeType } from './accounts';
import type { MarketEvents } from './events';
import type { Quote } from './feed';
import { chargeOf, type Figures, profitOf } from './figures';
import type { Instrument } from './instruments';
import type { Ledger } from './ledger';
import { currencyDigits, type Rate } from './rates';
import type { Sessions } from './sessions';

const zero = new Big(0);

/** What orders need to know about the market. */
export interface Desk {
  readonly events: EventEmitter<MarketEvents>;
  readonly ledger: Ledger;
  readonly sessions: Sessions;
  /** Milliseconds since 1970. */
  readonly time: number;
  find(name: string): Instrument | undefined;
  quote(name: string): Quote;
  hasQuotes(instrument: Instrument): boolean;
  /** The present exchange rate. */
  rate(from: string, to: string): Rate;
  figures(account: TradingAccount): Figures;
  /** The profit if the trade closed now. */
  profit(trade: Trade): Big;
  /** How many milliseconds a new order stays hidden. */
  hiddenFor(account: TradingAccount): number;
}

type NewTrade = Pick<Trade, 'type' | 'symbol' | 'lots' | 'price' | 'stopLoss' | 'takeProfit' | 'comment' | 'rate'>;

interface Found {
  readonly account: TradingAccount;
  readonly trade: Trade;
  readonly instrument: Instrument;
}

/** Trades and orders of all accounts. Stores, numbers and announces every change. */
export class TradeBook {
  readonly #desk: Desk;

  constructor(desk: Desk) {
    this.#desk = desk;
  }

  /** Finds open and ended trades, but no money records. */
  find(id: number): Found | undefined {
    for (const account of this.#desk.ledger.accounts) {
      // Open trades are searched first. A record whose symbol has no instrument is passed over,
      // and the search goes on with the next account.
      const trade = account.open.find((each) => each.id === id) ?? account.ended.find((each) => each.id === id);
      const instrument = trade && this.#desk.find(trade.symbol);
      if (instrument) return { account, trade, instrument };
    }
    return undefined;
  }

  open(account: TradingAccount, { type, symbol, lots, price, stopLoss, takeProfit, comment, rate }: NewTrade): number {
    // With a delay above 0 the trade counts in the account at once, but its record is announced
    // only by show. Until then listeners get just the figures.
    const hidden = this.#desk.hiddenFor(account);
    const trade: Trade = {
      id: this.#desk.ledger.takeId(),
      type,
      symbol,
      lots,
      price,
      stopLoss,
      takeProfit,
      comment,
      rate,
      state: tradeState.open,
      openedAt: this.#desk.time,
      profit: new Big(0),
      ...(isTrade({ type }) && this.#opening({ symbol, lots, rate })),
      ...(hidden > 0 && { shownAt: this.#desk.time + hidden }),
    };
    account.open = [...account.open, trade];
    if (hidden > 0) this.#desk.events.emit('figures', account);
    else this.#desk.events.emit('records', account, 'TradeOrderAdded', [trade]);
    return trade.id;
  }

  /** Shows a new order that was hidden until now. */
  show(account: TradingAccount, { shownAt: _, ...trade }: Trade): void {
    // The rest pattern has removed shownAt, which marks a trade as hidden. Without that, Watch
    // would show it again every second and never check its stops.
    this.#replace(account, trade);
    this.#desk.events.emit('records', account, 'TradeOrderAdded', [trade]);
  }

  change(account: TradingAccount, trade: Trade, { price, stopLoss, takeProfit }: Pick<Trade, 'price' | 'stopLoss' | 'takeProfit'>): void {
    const changed = { ...trade, price, stopLoss, takeProfit };
    this.#replace(account, changed);
    this.#desk.events.emit('records', account, 'TradeOrderUpdated', [changed]);
  }

  /** A pending order becomes a trade and keeps its id. */
  fill(account: TradingAccount, order: Trade, price: Big, rate: Rate): Trade {
    const type = order.type === tradeType.buyLimit || order.type === tradeType.buyStop ? tradeType.buy : tradeType.sell;
    // Later keys win: the commission is calculated with the rate of the fill and replaces any
    // charges of the order. Pending orders pay none in open, so it is taken once.
    const trade: Trade = {
      ...{ ...order, type, price, rate, openedAt: this.#desk.time, wasPending: true },
      ...this.#opening({ ...order, rate }),
    };
    this.#replace(account, trade);
    this.#desk.events.emit('records', account, 'TradeOrderUpdated', [trade]);
    return trade;
  }

  /** A pending order ends unfilled. */
  drop(account: TradingAccount, order: Trade, comment = order.comment): void {
    // Neither profit nor balance changes, since a pending order has cost nothing so far.
    const dropped: Trade = { ...order, comment, state: tradeState.deleted, closedAt: this.#desk.time };
    this.#remove(account, order);
    account.ended = [...account.ended, dropped];
    this.#desk.events.emit('records', account, 'TradeOrderDeleted', [dropped]);
  }

  /** Books one night's swap for the open trades of an account that match. */
  charge(account: TradingAccount, matches: (trade: Trade) => boolean): void {
    // Hidden trades are left out, because an update would announce a record that listeners have
    // not been given yet.
    const charged = account.open
      .filter((trade) => isTrade(trade) && trade.shownAt === undefined && matches(trade))
      .map((trade) => this.#withSwap(trade));
    if (charged.length === 0) return;
    for (const trade of charged) this.#replace(account, trade);
    this.#desk.events.emit('records', account, 'TradeOrderUpdated', charged);
  }

  /** Closes a trade or part of it. A closed part gets a new id; the rest stays open under the old one. */
  close(account: TradingAccount, trade: Trade, closePrice: Big, { lots = trade.lots, comment = trade.comment } = {}): Trade {
    // This check comes before the first change, so a failure leaves account and ledger as they
    // were.
    const instrument = this.#desk.find(trade.symbol);
    if (!instrument) throw new RangeError(`trade ${trade.id} has no instrument`);
    const isWhole = lots.eq(trade.lots);
    const { charges = zero } = trade;
    // A partial close takes its part of the charges, rounded to the currency. With charges of
    // -1.00 and 1 of 3 lots closed, the share is -0.33 and the rest keeps -1.00 + 0.33 = -0.67.
    // Subtracting instead of rounding twice keeps the sum exact.
    const share = isWhole ? charges : charges.times(lots).div(trade.lots).round(currencyDigits(trade.rate.to));
    const closed: Trade = {
      ...trade,
      id: isWhole ? trade.id : this.#desk.ledger.takeId(),
      state: isWhole ? tradeState.closed : tradeState.closedPart,
      lots,
      comment,
      closePrice,
      closedAt: this.#desk.time,
      charges: share,
      profit: profitOf({ ...trade, lots }, closePrice, instrument, this.#desk.rate(instrument.currency, trade.rate.to)).plus(share),
    };
    // The profit already contains the share of the charges, so they must not be booked again.
    account.balance = account.balance.plus(closed.profit);
    account.ended = [...account.ended, closed];
    if (isWhole) {
      this.#remove(account, trade);
      this.#desk.events.emit('records', account, 'TradeOrderDeleted', [closed]);
    } else {
      const rest = { ...trade, lots: trade.lots.minus(lots), charges: charges.minus(share) };
      this.#replace(account, rest);
      // Both halves go out in one event, so that listeners don't see the closed part without the
      // reduced rest.
      this.#desk.events.emit('records', account, 'TradeOrderUpdated', [closed, rest]);
    }
    return closed;
  }

  /** The commission of a new trade. */
  #opening({ symbol, lots, rate }: Pick<Trade, 'symbol' | 'lots' | 'rate'>): Pick<Trade, 'charges'> {
    const perLot = this.#desk.find(symbol)?.charges.opening;
    // The comparison with false holds only for a known instrument with a commission other than 0.
    // Otherwise the result is an empty object, and spreading it adds no charges key.
    return perLot?.eq(0) === false ? { charges: chargeOf({ lots }, perLot, this.#desk.rate('USD', rate.to)) } : {};
  }

  #withSwap(trade: Trade): Trade {
    const { long, short } = this.#desk.find(trade.symbol)?.charges ?? { long: zero, short: zero };
    // The swap per lot is converted from USD to the currency of the account and added to earlier
    // nights.
    const swap = chargeOf(trade, isBuying(trade) ? long : short, this.#desk.rate('USD', trade.rate.to));
    return { ...trade, charges: (trade.charges ?? zero).plus(swap) };
  }

  /**
   * Keeps the position in the list. An id that is not open changes nothing.
   */
  #replace(account: TradingAccount, trade: Trade): void {
    account.open = account.open.map((each) => (each.id === trade.id ? trade : each));
  }

  #remove(account: TradingAccount, { id }: Trade): void {
    account.open = account.open.filter((each) => each.id !== id);
  }
}
