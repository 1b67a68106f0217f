import { BehaviorSubject, filter, firstValueFrom, Subject } from 'rxjs';
import { linear } from '../../core/async/retry';
import type { Logger } from '../../core/log/logger';
import type { Withheld } from './tradingHub';

export interface SubscriptionLink {
  readonly isConnected: boolean;
  send(method: string, argument: object): Promise<unknown>;
  /** Milliseconds between two messages with quotes. */
  readonly quotePeriod: number;
}

interface QuoteHolding {
  readonly reason: string;
  readonly symbols: ReadonlySet<string>;
}

interface CandleHolding {
  readonly symbol: string;
  readonly period: number;
}

/** Milliseconds after which a price needs a check: a feed that has died looks like a quiet market. */
const trustedPrice = 10_000;

const candleKey = ({ symbol, period }: CandleHolding): string => `${symbol} ${period}`;

const backoff = () => linear(2_000, 30_000);
const nothing: Withheld = { quotes: new Set(), candles: new Set() };
const noNames: ReadonlySet<string> = new Set();

/**
 * Subscriptions to quotes and candles. Reference-counted across screens: only the first subscriber and the last unsubscribe
 * cause a call. Refused subscriptions are retried with linear backoff.
 */
export class Subscriptions {
  readonly withheld = new BehaviorSubject(nothing);
  readonly live = new BehaviorSubject(noNames);

  readonly #quotes = new Set<QuoteHolding>();
  readonly #candles = new Set<CandleHolding>();
  /** Time of the last quote by instrument. */
  readonly #quotedAt = new Map<string, number>();
  /** Names in each message with quotes. */
  readonly #quoted = new Subject<readonly string[]>();
  readonly #log: Logger;
  #link: SubscriptionLink | undefined;
  #sentQuotes = new Set<string>();
  #sentCandles = new Map<string, CandleHolding>();
  #isScheduled = false;
  #isVisible = true;
  #delays = backoff();
  #nextTry: ReturnType<typeof setTimeout> | undefined;

  constructor(log: Logger) {
    this.#log = log;
  }

  holdQuotes(reason: string, symbols: readonly string[]): () => void {
    return this.#hold(this.#quotes, { reason, symbols: new Set(symbols) });
  }

  holdCandles(symbol: string, period: number): () => void {
    return this.#hold(this.#candles, { symbol, period });
  }

  /** The broker sends the current quote with each subscription: until then, a known price is an old one. */
  noteQuotes(symbols: readonly string[]): void {
    for (const symbol of symbols) this.#quotedAt.set(symbol, Date.now());
    const { value } = this.live;
    const first = symbols.filter((symbol) => !value.has(symbol) && this.#sentQuotes.has(symbol));
    if (first.length > 0) this.live.next(new Set([...value, ...first]));
    this.#quoted.next(symbols);
  }

  /**
   * Resolves when the price is live. One that has stood still for long is asked for again: the broker sends it, changed or not, even
   * if its page has been left or the app is hidden by now.
   */
  async whenLive(symbol: string): Promise<void> {
    const age = Math.abs(Date.now() - (this.#quotedAt.get(symbol) ?? 0));
    const link = this.#link;
    if (!link || (age < trustedPrice && this.live.value.has(symbol))) return;
    void this.#send(link, 'TrySubscribeQuotes', { symbols: [symbol], frequency: link.quotePeriod });
    // Until a silent connection has answered its check, what arrives was held up on the way.
    await firstValueFrom(this.#quoted.pipe(filter((symbols) => link.isConnected && symbols.includes(symbol))));
  }

  /** While the app is hidden, all subscriptions are paused. */
  setVisible(isVisible: boolean): void {
    if (this.#isVisible === isVisible) return;
    this.#isVisible = isVisible;
    // At once: the page may be frozen before the subscriptions are settled.
    if (!isVisible) this.live.next(noNames);
    this.#schedule();
  }

  /** Unsubscribes everything at the previous connection. `restore` subscribes again at the new one. */
  moveTo(link: SubscriptionLink | undefined): void {
    const before = this.#link;
    if (before === link) return;
    const quotes = [...this.#sentQuotes];
    const candles = [...this.#sentCandles.values()];
    this.#link = link;
    this.#forget();
    if (!before?.isConnected) return;
    if (quotes.length > 0) this.#send(before, 'TryUnsubscribeQuotes', { symbols: quotes });
    for (const { symbol, period } of candles) this.#send(before, 'TryUnsubscribeRates', { symbol, period });
  }

  /** Subscribes everything at a new connection: one call per screen, one per chart. Without a connection, no price is live. */
  restore(): void {
    this.#forget();
    const link = this.#link;
    if (!link?.isConnected) return;
    const reasons = new Map<string, Set<string>>();
    for (const { reason, symbols } of this.#isVisible ? this.#quotes : [])
      reasons.set(reason, new Set([...(reasons.get(reason) ?? []), ...symbols]));
    for (const symbols of reasons.values()) this.#subscribe(link, [...symbols]);
    this.#settleCandles(link);
  }

  dispose(): void {
    clearTimeout(this.#nextTry);
    this.withheld.complete();
    this.live.complete();
  }

  #forget(): void {
    this.#sentQuotes = new Set();
    this.#sentCandles = new Map();
    this.live.next(noNames);
    this.#delays = backoff();
    clearTimeout(this.#nextTry);
    this.#withhold(nothing);
  }

  #hold<Holding>(holdings: Set<Holding>, holding: Holding): () => void {
    holdings.add(holding);
    this.#schedule();
    return () => {
      if (holdings.delete(holding)) this.#schedule();
    };
  }

  /** Batched, so that a screen that replaces its list only sends the difference. */
  #schedule(): void {
    if (this.#isScheduled) return;
    this.#isScheduled = true;
    queueMicrotask(() => {
      this.#isScheduled = false;
      this.#settle();
    });
  }

  #settle(): void {
    const link = this.#link;
    if (!link?.isConnected) return;
    const wanted = new Set((this.#isVisible ? [...this.#quotes] : []).flatMap(({ symbols }) => [...symbols]));
    const added = [...wanted].filter((symbol) => !this.#sentQuotes.has(symbol));
    const gone = [...this.#sentQuotes].filter((symbol) => !wanted.has(symbol));
    if (gone.length > 0) {
      for (const symbol of gone) this.#sentQuotes.delete(symbol);
      this.live.next(new Set([...this.live.value].filter((symbol) => wanted.has(symbol))));
      this.#release('quotes', gone);
      this.#send(link, 'TryUnsubscribeQuotes', { symbols: gone });
    }
    this.#subscribe(link, added);
    this.#settleCandles(link);
  }

  #subscribe(link: SubscriptionLink, symbols: readonly string[]): void {
    if (symbols.length === 0) return;
    for (const symbol of symbols) this.#sentQuotes.add(symbol);
    this.#ask(link, 'TrySubscribeQuotes', { symbols, frequency: link.quotePeriod }, 'quotes', symbols);
  }

  #settleCandles(link: SubscriptionLink): void {
    const wanted = new Map((this.#isVisible ? [...this.#candles] : []).map((each) => [candleKey(each), each]));
    for (const [key, { symbol, period }] of [...this.#sentCandles]) {
      if (wanted.has(key)) continue;
      this.#sentCandles.delete(key);
      this.#release('candles', [key]);
      this.#send(link, 'TryUnsubscribeRates', { symbol, period });
    }
    for (const [key, holding] of wanted) {
      if (this.#sentCandles.has(key)) continue;
      this.#sentCandles.set(key, holding);
      this.#ask(link, 'TrySubscribeRates', { symbol: holding.symbol, period: holding.period }, 'candles', [key]);
    }
  }

  #ask(link: SubscriptionLink, method: string, argument: object, kind: keyof Withheld, keys: readonly string[]): void {
    this.#send(link, method, argument).then((isTaken) => {
      if (this.#link !== link || !link.isConnected) return;
      if (isTaken) this.#release(kind, keys);
      else this.#askAgain(kind, keys);
    });
  }

  /** Keep them marked as subscribed until the retry, so that other UI changes don't trigger it early. */
  #askAgain(kind: keyof Withheld, keys: readonly string[]): void {
    const { withheld } = this;
    const sent = kind === 'quotes' ? this.#sentQuotes : this.#sentCandles;
    this.#withhold({ ...withheld.value, [kind]: new Set([...withheld.value[kind], ...keys.filter((key) => sent.has(key))]) });
    clearTimeout(this.#nextTry);
    this.#nextTry = setTimeout(() => {
      for (const symbol of withheld.value.quotes) this.#sentQuotes.delete(symbol);
      for (const key of withheld.value.candles) this.#sentCandles.delete(key);
      this.#settle();
    }, this.#delays.next().value);
  }

  #release(kind: keyof Withheld, keys: readonly string[]): void {
    const { value } = this.withheld;
    if (!keys.some((key) => value[kind].has(key))) return;
    this.#withhold({ ...value, [kind]: new Set([...value[kind]].filter((key) => !keys.includes(key))) });
  }

  #withhold(withheld: Withheld): void {
    const isOver = withheld.quotes.size + withheld.candles.size === 0;
    if (isOver) this.#delays = backoff();
    if (!isOver || this.withheld.value !== nothing) this.withheld.next(isOver ? nothing : withheld);
  }

  /** Resolves with whether the server has accepted it. */
  async #send(link: SubscriptionLink, method: string, argument: object): Promise<boolean> {
    try {
      await link.send(method, argument);
      return true;
    } catch (error) {
      this.#log.exception(`${method} failed`, error, 'Subscriptions');
      return false;
    }
  }
}
