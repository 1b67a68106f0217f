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
  /** The running candle on every change; while somebody listens, the broker sends it. */
  readonly live: Observable<readonly ChartCandle[]>;
  /** Each time that a lost connection is back. */
  readonly returns: Observable<unknown>;
  readonly log: Logger;
}

type SeriesFace = { readonly status: 'loading' | 'ready' } | { readonly status: 'failed'; readonly failure: unknown };

export const pageSize = 75;
/** A longer gap is not filled: the series starts anew, and the person scrolls back if need be. */
const longestGap = 1000;
/** Live candles come ten times a second; what they find missing is asked for less often. */
const catchUpInterval = 2000;

/**
 * The candles of one instrument in one period on one account, oldest first, without a hole and each once.
 * Whatever answer comes late, it ends here and nowhere else: another chart has another series.
 */
export class CandleSeries {
  readonly face = new BehaviorSubject<SeriesFace>({ status: 'loading' });
  /** Tells the time from which on candles are new or changed. Older pages are not told. */
  readonly changes = new Subject<number>();

  readonly #source: CandleSource;
  #candles: ChartCandle[] = [];
  #isLoaded = false;
  #isComplete = false;
  /** Where the page after the oldest loaded one begins. */
  #nextOffset = 0;
  #users = 0;
  #listening = new Subscription();
  readonly #queue = new Sequencer();
  #refreshing: Promise<void> | undefined;
  /** What was told live while an answer was under way: it is newer than the answer. */
  #heard: (readonly ChartCandle[])[] = [];
  #caughtUpAt = 0;

  constructor(source: CandleSource) {
    this.#source = source;
  }

  get candles(): readonly ChartCandle[] {
    return this.#candles;
  }

  /** The oldest candle there is has been loaded. */
  get isComplete(): boolean {
    return this.#isComplete;
  }

  /** Follows the market until the returned function is called. */
  open(): () => void {
    if (this.#users++ === 0) {
      this.#listening = this.#source.live.subscribe(this.#hear);
      this.#listening.add(this.#source.returns.subscribe(this.#catchUp));
    }
    let isOpen = true;
    return () => {
      if (isOpen && --this.#users === 0) this.#listening.unsubscribe();
      isOpen = false;
    };
  }

  /** Loads the first page, or what came since the last known candle. */
  refresh(): Promise<void> {
    this.#refreshing ??= this.#queue.run(this.#loadNewest).finally(() => {
      this.#refreshing = undefined;
      const heard = this.#heard;
      this.#heard = [];
      // A gap among them is asked for at once; that answer is newer than what follows.
      for (const candles of heard) if (!this.#refreshing) this.#hear(candles);
    });
    return this.#refreshing;
  }

  /** Loads the page before the oldest known candle, one at a time. */
  readonly loadOlder = dedupe(() => this.#queue.run(this.#loadOlder));

  #loadNewest = async (): Promise<void> => {
    const last = this.#candles.at(-1);
    if (!last) this.face.next({ status: 'loading' });
    try {
      const missing = last && Math.max(0, Math.floor((brokerClock.now() - last.timestamp) / (this.#source.minutes * 60_000))) + 2;
      const page = missing && missing <= longestGap ? await this.#ask(missing) : [];
      if (last && page[0] && page[0].timestamp <= last.timestamp) {
        this.#candles = mergeCandles(this.#candles, page);
        this.changes.next(last.timestamp);
      } else {
        // Nothing to join on to: what is known lies too far back.
        this.#candles = [...(await this.#ask(pageSize))];
        this.#isComplete = false;
        this.#nextOffset = 0;
        this.changes.next(0);
      }
      this.#isLoaded = true;
      if (this.#candles.length > 0) this.face.next({ status: 'ready' });
    } catch (failure) {
      if (this.#candles.length === 0) this.face.next({ status: 'failed', failure });
      throw failure;
    }
  };

  #ask(limit: number): Promise<readonly ChartCandle[]> {
    this.#heard = [];
    return this.#source.fetch(limit, 0);
  }

  #loadOlder = async (): Promise<void> => {
    if (this.#isComplete || this.#candles.length === 0) return;
    for (;;) {
      // New candles push the old ones back: a page may begin with known ones, but never leaves one out.
      const offset = Math.max(this.#nextOffset, Math.floor(this.#candles.length / pageSize) * pageSize);
      const page = await this.#source.fetch(pageSize, offset);
      this.#nextOffset = offset + pageSize;
      const oldest = this.#candles[0]?.timestamp ?? 0;
      const older = page.filter(({ timestamp }) => timestamp < oldest);
      if (older.length > 0) this.#candles = [...older, ...this.#candles];
      this.#isComplete = page.length === 0;
      if (older.length > 0 || this.#isComplete) return;
    }
  };

  #hear = (candles: readonly ChartCandle[]): void => {
    const [first] = candles;
    if (!first) return;
    if (this.#refreshing) this.#heard.push(candles);
    const last = this.#candles.at(-1);
    // The broker tells the end of each candle together with the next one: a lone next one means that something was missed.
    if (last ? first.timestamp > last.timestamp : !this.#isLoaded) {
      this.#catchUp();
      return;
    }
    if (last && candles.length === 1 && first.timestamp === last.timestamp) this.#candles[this.#candles.length - 1] = first;
    else this.#candles = mergeCandles(this.#candles, candles);
    if (this.face.value.status !== 'ready') this.face.next({ status: 'ready' });
    this.changes.next(first.timestamp);
  };

  #catchUp = (): void => {
    const since = Date.now() - this.#caughtUpAt;
    // A clock that was put back does not hold anything up.
    if (this.#refreshing || (since >= 0 && since < catchUpInterval)) return;
    this.#caughtUpAt = Date.now();
    this.refresh().catch((error: unknown) => this.#source.log.warning(`Candles are missing: ${error}`, 'CandleSeries'));
  };
}
