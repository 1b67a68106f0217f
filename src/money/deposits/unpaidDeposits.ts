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
  /** While another payment page is open, `onPaid` has to wait. */
  readonly isHeld: () => boolean;
  readonly log: Logger;
}

const firstInterval = 3000;
const longestInterval = 30_000;
/** Milliseconds. The form needs the answer only to prevent a second payment. */
const longestCheck = 10_000;

/** Follows the deposits whose payment page the user has closed: a bank may approve them later. */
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
  async isAnyPaid(): Promise<boolean> {
    const { transactions } = this.#sources;
    const deposits = await withTimeout(
      longestCheck,
      () => Promise.all([...this.#awaited.keys()].map((id) => transactions.details(id))),
      () => new AppException({ message: noAnswer }),
    );
    // Another check may have been faster.
    const followed = deposits.filter(({ id }) => this.#awaited.has(id));
    const closed = followed.filter(({ status }) => status !== 'unpaid');
    const paid = closed.find(({ id, status }) => this.#awaited.get(id) || transactionProgress(status) !== 'failed');
    for (const { id } of followed) this.#awaited.set(id, false);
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
    this.#interval = Math.min(this.#interval * 1.5, longestInterval);
  }

  async #poll(): Promise<void> {
    if (!this.isFollowed) return;
    try {
      if (!this.#sources.isHeld()) await this.isAnyPaid();
    } catch (error) {
      this.#sources.log.exception('Cannot check the unpaid deposit', error, 'UnpaidDeposit');
    }
    if (this.isFollowed) this.#schedule();
  }
}
