import type { TradingAccount } from './accounts';
import type { Desk, TradeBook } from './tradeBook';

const dayMs = 86_400_000;

/** Books the swaps: each trade gets one at every midnight at which it is open. */
export class Nights {
  readonly #desk: Desk;
  readonly #book: TradeBook;
  /** The last midnight that was booked, in milliseconds since 1970. */
  midnight = 0;

  constructor(desk: Desk, book: TradeBook) {
    this.#desk = desk;
    this.#book = book;
  }

  /** Nothing is booked for the time until now. */
  restart(): void {
    this.midnight = Math.floor(this.#desk.time / dayMs) * dayMs;
  }

  look(): void {
    while (this.midnight + dayMs <= this.#desk.time) {
      this.midnight += dayMs;
      this.pass(this.#desk.ledger.accounts, this.midnight);
    }
  }

  /** Books one night for trades that were opened before it. */
  pass(accounts: readonly TradingAccount[], midnight = Number.POSITIVE_INFINITY): void {
    for (const account of accounts) {
      this.#book.charge(account, ({ openedAt }) => openedAt < midnight);
    }
  }
}
