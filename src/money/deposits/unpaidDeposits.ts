import type { Observable, Subscription } from 'rxjs';
import { withTimeout } from '../../core/async/withTimeout';
import { AppException, noAnswer } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { transactionProgress } from '../model/transactionProgress';
import type { TransactionsService } from '../model/transactionsService';

interface Sources {
  readonly transactions: Pick<TransactionsService, 'details'>;
  /** Emits when money may have moved. */
  readonly signals: Observable<unknown>;
  readonly onPaid: (transactionId: string) => void;
  /** The deposit whose payment page is open. Others have to wait meanwhile, and a failure of this one is reported, too. */
  readonly current: () => string | undefined;
  readonly log: Logger;
}

const firstInterval = 3000;
const longestInterval = 30_000;
/** While the user is paying in another tab. */
const longestIntervalWhilePaying = 5000;
/** Milliseconds. The form needs the answer only to prevent a second payment. */
const longestCheck = 10_000;

/**
 * Follows the deposits whose payment page is open in another tab, and those whose page the user has closed: a bank may approve them later.
 */
export class UnpaidDeposits {
  readonly #sources: Sources;
  readonly #signals: Subscription;
  /** Whether the result is shown even if the deposit has failed: until the broker has said once that it is unpaid. */
  readonly #awaited = new Map<string, boolean>();
  #interval = firstInterval;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(sources: Sources) {
    this.#sources = sources;
    this.#signals = sources.signals.subscribe(() => void this.#poll());
  }

  get isFollowed(): boolean {
    return this.#awaited.size > 0;
  }

  follow(transactionId: string, isAwaited: boolean): void {
    this.#awaited.set(transactionId, isAwaited);
    this.#interval = firstInterval;
    this.#schedule();
  }

  /** Asks the broker, and reports a payment to `onPaid`. Rejects if the broker does not respond soon. */
  async isAnyPaid(ids: readonly string[] = [...this.#awaited.keys()]): Promise<boolean> {
    const { transactions, current } = this.#sources;
    const deposits = await withTimeout(
      longestCheck,
      () => Promise.all(ids.map((id) => transactions.details(id))),
      () => new AppException({ message: noAnswer }),
    );
    // Another check may have been faster.
    const followed = deposits.filter(({ id }) => this.#awaited.has(id));
    const closed = followed.filter(({ status }) => status !== 'unpaid');
    const paid = closed.find(({ id, status }) => this.#awaited.get(id) || transactionProgress(status) !== 'failed');
    for (const { id } of followed) this.#awaited.set(id, id === current());
    for (const { id } of closed) this.#awaited.delete(id);
    if (!paid) return false;
    this.stop();
    this.#sources.onPaid(paid.id);
    return true;
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#awaited.clear();
  }

  dispose(): void {
    this.stop();
    this.#signals.unsubscribe();
  }

  #schedule(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#poll(), this.#interval);
    this.#interval = Math.min(this.#interval * 1.5, this.#sources.current() ? longestIntervalWhilePaying : longestInterval);
  }

  async #poll(): Promise<void> {
    if (!this.isFollowed) return;
    const current = this.#sources.current();
    const ids = [...this.#awaited.keys()].filter((id) => !current || id === current);
    try {
      if (ids.length > 0) await this.isAnyPaid(ids);
    } catch (error) {
      this.#sources.log.exception('Cannot check the unpaid deposit', error, 'UnpaidDeposit');
    }
    if (this.isFollowed) this.#schedule();
  }
}
