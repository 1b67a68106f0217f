import { FrameThrottle } from './frameThrottle';

/** The latest price of an instrument. `bid` and `ask` are the exact strings of the broker. */
export interface Quote {
  readonly symbol: string;
  readonly bid: string;
  readonly ask: string;
  /** Milliseconds since 1970; 0 if the price may be old. */
  readonly time: number;
  /** Direction since the previous quote: 1 up, -1 down, 0 unchanged. */
  readonly bidMove: -1 | 0 | 1;
  readonly askMove: -1 | 0 | 1;
}

/** Directions as used in style attributes. */
export const moveNames = { '-1': 'down', '0': 'none', '1': 'up' } as const;

/** The latest quote of each instrument. Subscribers are notified in the next frame, then at most ten times a second. */
export class QuoteBook {
  readonly #quotes = new Map<string, Quote>();
  readonly #readers = new Map<string, Set<() => void>>();
  readonly #changed = new Set<string>();
  readonly #rounds = new FrameThrottle(() => this.#notify());

  read = (symbol: string): Quote | undefined => this.#quotes.get(symbol);

  /** A price of 0 means that the market has none at the moment: then there is no quote to show or to trade at. */
  write(quote: Quote): void {
    if (Number(quote.bid) > 0 && Number(quote.ask) > 0) this.#quotes.set(quote.symbol, quote);
    else this.#quotes.delete(quote.symbol);
    if (!this.#readers.has(quote.symbol)) return;
    this.#changed.add(quote.symbol);
    this.#rounds.ask();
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

  /** Replaces all quotes by ones that count as old. Returns the previous ones. */
  replace(quotes: readonly Quote[]): readonly Quote[] {
    const last = [...this.#quotes.values()];
    this.#quotes.clear();
    this.#changed.clear();
    for (const quote of quotes) this.#quotes.set(quote.symbol, { ...quote, time: 0 });
    return last;
  }

  #notify(): void {
    const changed = [...this.#changed];
    this.#changed.clear();
    for (const symbol of changed) for (const reader of this.#readers.get(symbol) ?? []) reader();
  }
}
