import { FrameThrottle } from './frameThrottle';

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

/**
 * A price cell for each instrument. Readers are told with the next frame, and then at most ten times a second: the first
 * change after a quiet moment is seen at once.
 */
export class QuoteBook {
  readonly #quotes = new Map<string, Quote>();
  readonly #readers = new Map<string, Set<() => void>>();
  readonly #changed = new Set<string>();
  readonly #rounds = new FrameThrottle(() => this.#tell());

  read = (symbol: string): Quote | undefined => this.#quotes.get(symbol);

  write(quote: Quote): void {
    this.#quotes.set(quote.symbol, quote);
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

  /** Starts over with other prices, which count as old until the next ones come. Gives back what was there. */
  replace(quotes: readonly Quote[]): readonly Quote[] {
    const last = [...this.#quotes.values()];
    this.#quotes.clear();
    this.#changed.clear();
    for (const quote of quotes) this.#quotes.set(quote.symbol, { ...quote, time: 0 });
    return last;
  }

  #tell(): void {
    const changed = [...this.#changed];
    this.#changed.clear();
    for (const symbol of changed) for (const reader of this.#readers.get(symbol) ?? []) reader();
  }
}
