import type { Subscription } from 'rxjs';
import type { Logger } from '../../core/log/logger';
import type { TransactionDetails } from '../model/transaction';
import type { TransactionsService } from '../model/transactionsService';
import type { DepositJournal } from './depositJournal';

interface Parts {
  readonly journal: Pick<DepositJournal, 'read' | 'write' | 'dispose'>;
  readonly transactions: Pick<TransactionsService, 'details' | 'changes'>;
  /** Shows a message. */
  readonly showOutcome: (deposit: TransactionDetails, accountId: string) => void;
  readonly log: Logger;
}

/** Reports deposits whose form has disappeared while the payment page was open: the session has ended, or the app was closed. */
export class OpenDeposits {
  readonly #parts: Parts;
  readonly #subscription: Subscription;
  /** Their forms, or the user, know the result. */
  readonly #silent = new Set<string>();

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#subscription = parts.transactions.changes.subscribe(() => void this.report());
  }

  /** Until `leave`, the form shows the result. */
  add(id: string, accountId: string): void {
    this.#silent.add(id);
    void this.#parts.journal.write({ id, accountId, since: Date.now() });
  }

  /** The form disappears before it has shown the result, which may exist already. */
  leave(id: string): void {
    this.#silent.delete(id);
    void this.report();
  }

  /** The receipt opens. If the session ends before it has loaded, the next one reports the deposit. */
  async showReceipt(id: string): Promise<void> {
    const { transactions, log } = this.#parts;
    this.#silent.add(id);
    try {
      await transactions.details(id);
      this.remove(id);
    } catch (error) {
      log.exception('The receipt may not have loaded', error, 'OpenDeposits');
    }
  }

  /** The user knows the result, or has closed the payment page. */
  remove(id: string): void {
    this.#silent.add(id);
    void this.#parts.journal.write({ id, accountId: '', since: 0, isEnded: true });
  }

  async report(): Promise<void> {
    const { journal, transactions, showOutcome, log } = this.#parts;
    for (const { id, accountId } of await journal.read()) {
      if (this.#silent.has(id)) continue;
      try {
        const deposit = await transactions.details(id);
        // Its form may have shown the result meanwhile, in this tab or another one.
        const isOpen = (await journal.read()).some((each) => each.id === id);
        if (!isOpen || this.#silent.has(id) || deposit.status === 'unpaid') continue;
        this.remove(id);
        showOutcome(deposit, accountId);
      } catch (error) {
        log.exception('The deposit is unknown', error, 'OpenDeposits');
      }
    }
  }

  dispose(): void {
    this.#subscription.unsubscribe();
    this.#parts.journal.dispose();
  }
}
