import { BehaviorSubject, type Observable, Subject, Subscription } from 'rxjs';
import { dedupe } from '../../../core/async/dedupe';
import { Sequencer } from '../../../core/async/sequencer';
import { brokerClock } from '../../../core/brokerClock';
import type { Logger } from '../../../core/log/logger';
import { type ChartCandle, mergeCandles } from './candles';

interface CandleSource {
  readonly minutes: number;
  /** Oldest first; `offset` counts back from the newest candle. */
  readonly fetch: (limit: number, offset: number) => Promise<readonly ChartCandle[]>;
  /** Updates of the running candle. The broker sends them while there are subscribers. */
  readonly live: Observable<readonly ChartCandle[]>;
  /** Emits when a lost connection is back. */
  readonly returns: Observable<unknown>;
  readonly log: Logger;
}

type SeriesState = { readonly status: 'loading' | 'ready' } | { readonly status: 'failed'; readonly failure: unknown };

export const pageSize = 75;
/** Largest gap in candles that is filled. After a longer one the series starts again. */
const longestGap = 1000;
/** Minimum interval between two requests for missing candles. Live candles arrive ten times a second. */
const catchUpInterval = 2000;

/**
 * Candles of one instrument, period and account: oldest first, without gaps or duplicates. Each chart has its own series, so
 * that late responses cannot end up in another one.
 */
export class CandleSeries {
  readonly state = new BehaviorSubject<SeriesState>({ status: 'loading' });
  /** Emits the time from which on candles are new or changed. Older pages are not reported. */
  readonly changes = new Subject<number>();

  readonly #source: CandleSource;
  #candles: ChartCandle[] = [];
  #isLoaded = false;
  #isComplete = false;
  /** Offset of the next older page. */
  #nextOffset = 0;
  #users = 0;
  #listening = new Subscription();
  readonly #queue = new Sequencer();
  #refreshing: Promise<void> | undefined;
  /** Live candles that arrived during a request. They are newer than its response. */
  #received: (readonly ChartCandle[])[] = [];
  #caughtUpAt = 0;

  constructor(source: CandleSource) {
    this.#source = source;
  }

  get candles(): readonly ChartCandle[] {
    return this.#candles;
  }

  /** The oldest available candle has been loaded. */
  get isComplete(): boolean {
    return this.#isComplete;
  }

  /** Subscribes to live candles until the returned function is called. */
  open(): () => void {
    if (this.#users++ === 0) {
      // A failure stays on screen while the chart tries again, but is no news to the next visit.
      if (this.#candles.length === 0) this.state.next({ status: 'loading' });
      this.#listening = this.#source.live.subscribe(this.#receive);
      this.#listening.add(this.#source.returns.subscribe(this.#catchUp));
    }
    let isOpen = true;
    return () => {
      if (isOpen && --this.#users === 0) this.#listening.unsubscribe();
      isOpen = false;
    };
  }

  /** Loads the first page, or the candles since the last known one. */
  refresh(): Promise<void> {
    this.#refreshing ??= this.#queue.run(this.#loadNewest).finally(() => {
      this.#refreshing = undefined;
      const received = this.#received;
      this.#received = [];
      // If they reveal another gap, its request returns newer candles than the rest.
      for (const candles of received) if (!this.#refreshing) this.#receive(candles);
    });
    return this.#refreshing;
  }

  /** Loads the next older page. Concurrent callers share one request. */
  readonly loadOlder = dedupe(() => this.#queue.run(this.#loadOlder));

  #loadNewest = async (): Promise<void> => {
    const last = this.#candles.at(-1);
    try {
      const missing = last && Math.max(0, Math.floor((brokerClock.now() - last.timestamp) / (this.#source.minutes * 60_000))) + 2;
      const page = missing && missing <= longestGap ? await this.#ask(missing) : [];
      if (last && page[0] && page[0].timestamp <= last.timestamp) {
        this.#candles = mergeCandles(this.#candles, page);
        this.changes.next(last.timestamp);
      } else {
        // The known candles are too old to continue.
        this.#candles = [...(await this.#ask(pageSize))];
        this.#isComplete = false;
        this.#nextOffset = 0;
        this.changes.next(0);
      }
      this.#isLoaded = true;
      if (this.#candles.length > 0) this.state.next({ status: 'ready' });
    } catch (failure) {
      if (this.#candles.length === 0) this.state.next({ status: 'failed', failure });
      throw failure;
    }
  };

  #ask(limit: number): Promise<readonly ChartCandle[]> {
    this.#received = [];
    return this.#source.fetch(limit, 0);
  }

  #loadOlder = async (): Promise<void> => {
    if (this.#isComplete || this.#candles.length === 0) return;
    let last: number | undefined;
    for (;;) {
      // New candles shift the pages: a page may overlap with known candles, but never leaves a gap.
      const offset = Math.max(this.#nextOffset, Math.floor(this.#candles.length / pageSize) * pageSize);
      const page = await this.#source.fetch(pageSize, offset);
      this.#nextOffset = offset + pageSize;
      const oldest = this.#candles[0]?.timestamp ?? 0;
      const older = page.filter(({ timestamp }) => timestamp < oldest);
      if (older.length > 0) this.#candles = [...older, ...this.#candles];
      const first = page[0]?.timestamp;
      // Some brokers repeat their oldest page instead of sending an empty one.
      this.#isComplete = first === undefined || first === last;
      if (older.length > 0 || this.#isComplete) return;
      last = first;
    }
  };

  #receive = (candles: readonly ChartCandle[]): void => {
    const [first] = candles;
    if (!first) return;
    if (this.#refreshing) this.#received.push(candles);
    const last = this.#candles.at(-1);
    // The broker sends the end of a candle together with the start of the next one. A start alone means that something was
    // missed.
    if (last ? first.timestamp > last.timestamp : !this.#isLoaded) {
      this.#catchUp();
      return;
    }
    if (last && candles.length === 1 && first.timestamp === last.timestamp) this.#candles[this.#candles.length - 1] = first;
    else this.#candles = mergeCandles(this.#candles, candles);
    if (this.state.value.status !== 'ready') this.state.next({ status: 'ready' });
    this.changes.next(first.timestamp);
  };

  #catchUp = (): void => {
    const since = Date.now() - this.#caughtUpAt;
    // Also runs if the clock was set back.
    if (this.#refreshing || (since >= 0 && since < catchUpInterval)) return;
    this.#caughtUpAt = Date.now();
    this.refresh().catch((error: unknown) => this.#source.log.warning(`Candles are missing: ${error}`, 'CandleSeries'));
  };
}
