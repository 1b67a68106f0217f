import { Big } from 'big.js';
import { type Candle, Candles, type Period } from './candles';
import type { MarketHours } from './hours';
import type { Instrument } from './instruments';
import { even, Prices } from './prices';
import { type Move, Tape } from './tape';

const daySeconds = 86400;

export interface Quote {
  /** Seconds since 1970; while the market is closed, the time of the last trade. */
  readonly second: number;
  readonly bid: Big;
  readonly ask: Big;
}

/** Current and past prices of all instruments, computed lazily. */
export class Feed {
  readonly #hours: MarketHours;
  readonly #quotes = new Map<string, Quote>();
  #tape: Tape;
  #candles: Candles;

  constructor(seed: number, hours: MarketHours) {
    this.#hours = hours;
    this.#tape = new Tape(new Prices(seed));
    this.#candles = new Candles(this.#tape, hours);
  }

  get moves(): Map<string, Move[]> {
    return this.#tape.moves;
  }

  /** Restarts with the prices of this seed and drops manual price moves. */
  reset(seed: number): void {
    this.#tape = new Tape(new Prices(seed));
    this.#candles = new Candles(this.#tape, this.#hours);
    this.#quotes.clear();
  }

  quote(instrument: Instrument, now: number): Quote {
    const second = this.#hours.lastOpen(instrument, now);
    const known = this.#quotes.get(instrument.name);
    if (known?.second === second) return known;
    const quote = this.#at(instrument, second);
    this.#quotes.set(instrument.name, quote);
    return quote;
  }

  /** The quote before the instrument's latest trading second. */
  quoteBefore(instrument: Instrument, now: number): Quote {
    return this.#at(instrument, this.#hours.lastOpen(instrument, this.#hours.lastOpen(instrument, now) - 1));
  }

  previousClose(instrument: Instrument, now: number): Big {
    const today = Math.floor(this.#hours.lastOpen(instrument, now) / daySeconds) * daySeconds;
    return this.#at(instrument, this.#hours.lastOpen(instrument, today - 1)).bid;
  }

  candles(instrument: Instrument, period: Period, now: number, limit: number, offset?: number): Candle[] {
    return this.#candles.list(instrument, period, now, limit, offset);
  }

  move(instrument: Instrument, now: number, to: { percent: number } | { bid: number }): boolean {
    this.#quotes.delete(instrument.name);
    return this.#tape.move(instrument, now, to);
  }

  #at(instrument: Instrument, second: number): Quote {
    const exact = new Big(this.#tape.bid(instrument, second).toFixed(instrument.digits));
    const bid = exact.div(instrument.tick).round().times(instrument.tick);
    const share = even(`${this.#tape.seed}|${instrument.name}|spread|${Math.floor(second / 60)}|`);
    const ticks = Math.max(1, Math.round(instrument.spread * (0.8 + 0.4 * share)));
    return { second, bid, ask: bid.plus(instrument.tick.times(ticks)) };
  }
}
