import type { Observable } from 'rxjs';
import { SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import type { TransactionsService } from '../model/transactionsService';
import type { DepositDraft } from './depositDraft';
import { UnpaidDeposits } from './unpaidDeposits';

type DraftPart = Pick<DepositDraft, 'transactionId' | 'isPaying'>;

export interface PaymentPage {
  readonly url: string;
  readonly returnUrl: string;
  /** An earlier deposit may be paid meanwhile: its message must be shown. */
  readonly isAnotherUnpaid: boolean;
}

interface Parts {
  readonly transactions: Pick<TransactionsService, 'details'>;
  /** Emits when money may have moved. */
  readonly signals: Observable<unknown>;
  /** Shows the payment page. Resolves with whether it reached its end by itself. */
  readonly pay: (page: PaymentPage) => Promise<boolean>;
  /** Stores what is needed after a reload. */
  readonly save: (part: DraftPart) => void;
  /** Shows the result of a deposit. */
  readonly open: (transactionId: string) => void;
  readonly log: Logger;
}

/** The payment pages of one form, and the deposits that were left unpaid. */
export class DepositPayment {
  readonly #parts: Parts;
  readonly #unpaid: UnpaidDeposits;
  #isOpen = false;

  constructor(parts: Parts) {
    const { transactions, signals, log } = parts;
    this.#parts = parts;
    this.#unpaid = new UnpaidDeposits({ transactions, signals, log, onPaid: (id) => this.#open(id), isHeld: () => this.#isOpen });
  }

  /** After a reload: opens the deposit of the last payment page, unless it is still unpaid. Resolves with whether it did. */
  async resume({ transactionId, isPaying }: DraftPart): Promise<boolean> {
    if (transactionId === undefined) return false;
    this.#unpaid.follow(transactionId);
    if (!isPaying || (await this.#isUnpaid(transactionId))) return this.#unpaid.isAnyPaid().catch(() => false);
    this.#open(transactionId);
    return true;
  }

  /** Call it before another deposit. A paid one is opened instead. Rejects if the broker does not respond. */
  isEarlierPaid = (): Promise<boolean> => this.#unpaid.isAnyPaid();

  /** Throws `SubmitCancelled` if the user has closed the page without paying. */
  async run(transactionId: string, page: Pick<PaymentPage, 'url' | 'returnUrl'>): Promise<void> {
    this.#parts.save({ transactionId, isPaying: true });
    this.#isOpen = true;
    const isDone = await this.#parts.pay({ ...page, isAnotherUnpaid: this.#unpaid.isFollowed });
    this.#isOpen = false;
    if (isDone || !(await this.#isUnpaid(transactionId))) {
      this.#open(transactionId);
      return;
    }
    this.#parts.save({ transactionId, isPaying: false });
    if (await this.#unpaid.isAnyPaid().catch(() => false)) return;
    this.#unpaid.follow(transactionId);
    throw new SubmitCancelled();
  }

  dispose(): void {
    this.#unpaid.dispose();
  }

  /** The user may have paid before they closed the page: only the broker knows. */
  async #isUnpaid(transactionId: string): Promise<boolean> {
    try {
      return (await this.#parts.transactions.details(transactionId)).status === 'unpaid';
    } catch {
      // Opens the transaction's page, which shows the result. The form would invite the user to pay again.
      return false;
    }
  }

  #open(transactionId: string): void {
    this.#unpaid.stop();
    this.#parts.open(transactionId);
  }
}
