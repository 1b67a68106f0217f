import type { Observable, Subscription } from 'rxjs';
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

/** Follows the deposits whose payment page the user has closed: a bank may approve them later. */
export class UnpaidDeposits {
  readonly #sources: Sources;
  readonly #signals: Subscription;
  readonly #ids = new Set<string>();
  #interval = firstInterval;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(sources: Sources) {
    this.#sources = sources;
    this.#signals = sources.signals.subscribe(() => void this.#poll());
  }

  get isFollowed(): boolean {
    return this.#ids.size > 0;
  }

  follow(transactionId: string): void {
    this.#ids.add(transactionId);
    this.#interval = firstInterval;
    this.#schedule();
  }

  /** Asks the broker, and reports a payment to `onPaid`. Rejects if the broker does not respond. */
  async isAnyPaid(): Promise<boolean> {
    const { transactions } = this.#sources;
    const deposits = await Promise.all([...this.#ids].map((id) => transactions.details(id)));
    const closed = deposits.filter(({ id, status }) => status !== 'unpaid' && this.#ids.delete(id));
    const paid = closed.find(({ status }) => transactionProgress(status) !== 'failed');
    if (!paid) return false;
    this.stop();
    this.#sources.onPaid(paid.id);
    return true;
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#ids.clear();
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
