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

/** Follows the deposit whose payment page the user has closed: a bank may approve the payment later. */
export class UnpaidDeposit {
  readonly #sources: Sources;
  readonly #signals: Subscription;
  #id: string | undefined;
  #interval = firstInterval;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(sources: Sources) {
    this.#sources = sources;
    this.#signals = sources.signals.subscribe(() => void this.#poll());
  }

  get isFollowed(): boolean {
    return this.#id !== undefined;
  }

  follow(transactionId: string): void {
    this.#id = transactionId;
    this.#interval = firstInterval;
    this.#schedule();
  }

  /** Asks the broker, and reports a payment to `onPaid`. Rejects if the broker does not respond. */
  async isPaid(): Promise<boolean> {
    const id = this.#id;
    if (id === undefined) return false;
    const { status } = await this.#sources.transactions.details(id);
    if (this.#id !== id || status === 'unpaid') return false;
    this.stop();
    if (transactionProgress(status) === 'failed') return false;
    this.#sources.onPaid(id);
    return true;
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#id = undefined;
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
      if (!this.#sources.isHeld()) await this.isPaid();
    } catch (error) {
      this.#sources.log.exception('Cannot check the unpaid deposit', error, 'UnpaidDeposit');
    }
    if (this.isFollowed) this.#schedule();
  }
}
