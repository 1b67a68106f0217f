import { interval } from './frameThrottle';
import { isQuoteRecord, type QuoteRecord } from './quoteRecord';

const end = '\u001e';

/** Quotes of a message; undefined for other messages and unreadable ones. */
function quotesOf(message: string): readonly QuoteRecord[] | undefined {
  if (!message.includes('"SendQuotes"')) return undefined;
  try {
    const { target, arguments: args } = JSON.parse(message);
    const records: unknown = Array.isArray(args) && args.length === 1 && Array.isArray(args[0]) ? args[0] : args;
    return target === 'SendQuotes' && Array.isArray(records) && records.every(isQuoteRecord) ? records : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Throttles quotes: forwards only the latest of each instrument, at most ten times a second. The first one after a pause is
 * sent at once. Other messages are forwarded immediately and never overtake an earlier quote.
 */
export class NewestQuotes {
  readonly #handOn: (text: string) => void;
  readonly #waiting = new Map<string, QuoteRecord>();
  #last = Number.NEGATIVE_INFINITY;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(handOn: (text: string) => void) {
    this.#handOn = handOn;
  }

  take(text: string): void {
    for (const message of text.split(end)) {
      if (message === '') continue;
      const quotes = quotesOf(message);
      if (quotes) {
        for (const quote of quotes) this.#waiting.set(quote.s, quote);
        this.#timer ??= setTimeout(this.flush, Math.max(0, this.#last + interval - performance.now()));
      } else {
        this.flush();
        this.#handOn(message + end);
      }
    }
  }

  flush = (): void => {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    if (this.#waiting.size === 0) return;
    this.#last = performance.now();
    this.#handOn(JSON.stringify({ type: 1, target: 'SendQuotes', arguments: [[...this.#waiting.values()]] }) + end);
    this.#waiting.clear();
  };
}
