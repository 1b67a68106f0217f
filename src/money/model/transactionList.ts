import { BehaviorSubject } from 'rxjs';
import { mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { CustomState, type StateChange } from '../../core/state/customState';
import type { PagedTransactions } from './transaction';
import { historyOf, mergeHistory, newerThan, type TransactionHistory } from './transactionHistory';

export const pageSize = 10;
const maxOwnRefreshes = 3;
export const holderTag = 'HistoryActivitiesStateHolder';

interface TransactionSource {
  /** End of the month filter. */
  readonly till?: string | undefined;
  readonly fetchPage: (pageNumber: number) => Promise<PagedTransactions>;
  /** Reads the history stored on the device. */
  readonly restore?: () => Promise<TransactionHistory | undefined>;
  readonly keep?: (history: TransactionHistory) => Promise<void>;
  /** Hears whether a page continues the known history or contradicts it. */
  readonly onMerge?: (result: 'next page' | 'outdated') => void;
}

export interface KnownTransactions extends TransactionHistory {
  /** The next page could not be loaded. */
  readonly isCutOff: boolean;
}

interface Waiting {
  readonly resolve: () => void;
  readonly reject: (error: unknown) => void;
}

const pageAt = (index: number): number => Math.floor(index / pageSize) + 1;

/** Number of the page that follows the known transactions. */
const nextPage = (known: TransactionHistory): number => pageAt(newerThan(known) + known.transactions.length);

/**
 * One history, loaded page by page. Requests run in sequence, and each is chosen after the previous response was merged, so
 * that pages, refreshes and updates cannot overtake each other.
 */
export class TransactionList {
  readonly states = new BehaviorSubject(CustomState.initial<KnownTransactions>({ isLoading: true }));

  readonly #source: TransactionSource;
  readonly #log: Logger;
  #waiting: readonly Waiting[] = [];
  #isRefreshDue = false;
  /** Limits automatic refreshes, so that inconsistent responses cannot cause an endless loop. */
  #ownRefreshes = 0;
  /** The known history does not match the broker's. */
  #isWrong = false;
  /** Pages loaded since the last refresh; all others may be stale. */
  readonly #asked = new Set<number>();
  /** First and last visible row. */
  #visibleRows: readonly [first: number, last: number] = [0, 0];
  #isRestored = false;
  #isWorking = false;

  constructor(source: TransactionSource, log: Logger) {
    this.#source = source;
    this.#log = log;
  }

  /** Loads the newest transactions. Rejects on failure; known data stays. */
  refresh = (): Promise<void> => {
    if (!this.states.value.data) this.#change({ isLoading: true });
    this.#isRefreshDue = true;
    this.#ownRefreshes = maxOwnRefreshes;
    return new Promise((resolve, reject) => {
      this.#waiting = [...this.#waiting, { resolve, reject }];
      void this.#work();
    });
  };

  /** Like `refresh`, but never rejects: the error is part of `states`. */
  readonly revalidate = (): Promise<void> => this.refresh().catch(() => undefined);

  /** Reports the visible rows. They are refreshed, and the next page is prefetched. */
  setVisibleRows = (first: number, last: number): void => {
    this.#visibleRows = [first, last];
    void this.#work();
  };

  /** Retries the next page. */
  goOn = (): void => {
    const { data } = this.states.value;
    if (!data?.isCutOff) return;
    this.#ownRefreshes = maxOwnRefreshes;
    this.#asked.delete(nextPage(data));
    this.#change({ data: { ...data, isCutOff: false } });
    void this.#work();
  };

  async #work(): Promise<void> {
    if (this.#isWorking) return;
    this.#isWorking = true;
    if (!this.#isRestored) await this.#restore();
    for (let next = this.#nextRequest(); next; next = this.#nextRequest()) await next();
    this.#isWorking = false;
  }

  #nextRequest(): (() => Promise<void>) | undefined {
    if (this.#isRefreshDue) return () => this.#loadNewest();
    const { data } = this.states.value;
    if (!data || data.isCutOff) return undefined;
    const newer = newerThan(data);
    const last = Math.min(this.#visibleRows[1], data.transactions.length + data.older - 1);
    const end = Math.min(pageAt(newer + last), nextPage(data));
    for (let page = pageAt(newer + this.#visibleRows[0]); page <= end; page++) {
      if (!this.#asked.has(page)) return () => this.#loadPage(page, data);
    }
    return undefined;
  }

  async #restore(): Promise<void> {
    this.#isRestored = true;
    try {
      const kept = await this.#source.restore?.();
      if (kept) this.#change({ isLoading: false, data: { ...kept, isCutOff: false } });
    } catch (error) {
      this.#log.exception('The kept transactions cannot be read', error, 'TransactionList');
    }
  }

  async #loadNewest(): Promise<void> {
    const waiting = this.#waiting;
    this.#waiting = [];
    this.#isRefreshDue = false;
    try {
      const page = historyOf(await this.#source.fetchPage(1));
      this.#asked.clear();
      this.#asked.add(1);
      const { data } = this.states.value;
      const merged = data && !this.#isWrong ? mergeHistory(data, page) : undefined;
      if (data && !merged) this.#source.onMerge?.('outdated');
      this.#isWrong = false;
      await this.#take(merged ?? page);
      for (const { resolve } of waiting) resolve();
    } catch (error) {
      this.#log.exception('The newest transactions cannot be loaded', error, 'TransactionList');
      const { data } = this.states.value;
      if (!data) this.#change({ isLoading: false, error: mapErrorToFailure(error) });
      else if (this.#isWrong) this.#change({ data: { ...data, isCutOff: true } });
      for (const { reject } of waiting) reject(error);
    }
  }

  async #loadPage(pageNumber: number, known: KnownTransactions): Promise<void> {
    this.#asked.add(pageNumber);
    const isNext = known.older > 0 && pageNumber === nextPage(known);
    if (isNext) this.#log.info('on event: ListBottomIsReachedActivitiesEvent', holderTag);
    try {
      const merged = mergeHistory(known, historyOf(await this.#source.fetchPage(pageNumber)));
      if (!merged) this.#isWrong = true;
      else if (isNext) this.#source.onMerge?.('next page');
      if ((!merged || newerThan(merged) > 0) && this.#ownRefreshes > 0) {
        this.#ownRefreshes--;
        this.#isRefreshDue = true;
      }
      const isInVain = merged ? isNext && merged.transactions.length === known.transactions.length : true;
      await this.#take(merged ?? known, isInVain && !this.#isRefreshDue);
    } catch (error) {
      this.#log.exception(`Page ${pageNumber} cannot be loaded`, error, 'TransactionList');
      if (isNext) this.#change({ data: { ...known, isCutOff: true } });
    }
  }

  async #take(history: TransactionHistory, isCutOff = false): Promise<void> {
    const before = this.states.value.data;
    if (history === before && before.isCutOff === isCutOff) return;
    this.#change({ isLoading: false, data: { ...history, isCutOff } });
    try {
      await this.#source.keep?.(history);
    } catch (error) {
      this.#log.exception('The transactions cannot be kept', error, 'TransactionList');
    }
  }

  #change(change: StateChange<KnownTransactions>): void {
    const next = this.states.value.copyWith(change);
    const { transactions = [], older = 0 } = next.data ?? {};
    const model = `transactions: [${transactions.length}], dateEnd: ${this.#source.till ?? 'null'}, reachedMax: ${older === 0}`;
    this.#log.debug(`onTransition: HistoryActivitiesModel(${model})`, holderTag);
    this.states.next(next);
  }
}
