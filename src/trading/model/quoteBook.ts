/** The latest price of one instrument. `bid` and `ask` are the exact texts that the broker sent. */
export interface Quote {
  readonly symbol: string;
  readonly bid: string;
  readonly ask: string;
  /** Milliseconds since 1970; 0 for a price that may be old. */
  readonly time: number;
  /** Against the quote before: 1 rising, -1 falling, 0 as it was. */
  readonly bidMove: -1 | 0 | 1;
  readonly askMove: -1 | 0 | 1;
}

/** A price's last move as styles know it. */
export const moveNames = { '-1': 'down', '0': 'none', '1': 'up' } as const;

/** Milliseconds between two rounds to the readers: nobody reads faster, and every second frame costs nothing. */
const pause = 30;

/** A price cell for each instrument; readers are told in frames, at most some thirty times a second. */
export class QuoteBook {
  readonly #quotes = new Map<string, Quote>();
  readonly #readers = new Map<string, Set<() => void>>();
  readonly #changed = new Set<string>();
  #frame = 0;
  #lastRound = 0;

  read = (symbol: string): Quote | undefined => this.#quotes.get(symbol);

  write(quote: Quote): void {
    this.#quotes.set(quote.symbol, quote);
    if (!this.#readers.has(quote.symbol)) return;
    this.#changed.add(quote.symbol);
    this.#frame ||= requestAnimationFrame(this.#flush);
  }

  subscribe(symbol: string, onChange: () => void): () => void {
    let readers = this.#readers.get(symbol);
    if (!readers) {
      readers = new Set();
      this.#readers.set(symbol, readers);
    }
    readers.add(onChange);
    const own = readers;
    return () => {
      own.delete(onChange);
      if (own.size === 0 && this.#readers.get(symbol) === own) this.#readers.delete(symbol);
    };
  }

  /** Starts over with other prices, which count as old until the next ones come. Gives back what was there. */
  replace(quotes: readonly Quote[]): readonly Quote[] {
    const last = [...this.#quotes.values()];
    this.#quotes.clear();
    this.#changed.clear();
    for (const quote of quotes) this.#quotes.set(quote.symbol, { ...quote, time: 0 });
    return last;
  }

  #flush = (now: number): void => {
    if (now - this.#lastRound < pause) {
      this.#frame = requestAnimationFrame(this.#flush);
      return;
    }
    this.#lastRound = now;
    this.#frame = 0;
    const changed = [...this.#changed];
    this.#changed.clear();
    for (const symbol of changed) for (const reader of this.#readers.get(symbol) ?? []) reader();
  };
}
