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

  /** After a reload: opens the deposit of the last payment page as soon as the broker has a result. */
  resume({ transactionId, isPaying = false }: DraftPart): void {
    if (transactionId === undefined) return;
    this.#unpaid.follow(transactionId, isPaying);
    this.#unpaid.isAnyPaid().catch((error: unknown) => this.#parts.log.exception('The last deposit is unknown', error, 'DepositPayment'));
  }

  /** Call it before another deposit. A paid one is opened instead. Rejects if the broker does not respond. */
  isEarlierPaid = (): Promise<boolean> => this.#unpaid.isAnyPaid();

  /** Throws if the user has closed the page without paying, or if nobody can say whether they have paid. */
  async run(transactionId: string, page: Pick<PaymentPage, 'url' | 'returnUrl'>): Promise<void> {
    this.#parts.save({ transactionId, isPaying: true });
    this.#isOpen = true;
    const isDone = await this.#parts.pay({ ...page, isAnotherUnpaid: this.#unpaid.isFollowed });
    this.#isOpen = false;
    if (isDone) {
      this.#open(transactionId);
      return;
    }
    this.#unpaid.follow(transactionId, true);
    if (await this.#unpaid.isAnyPaid()) return;
    this.#parts.save({ transactionId, isPaying: false });
    throw new SubmitCancelled();
  }

  dispose(): void {
    this.#unpaid.dispose();
  }

  #open(transactionId: string): void {
    this.#unpaid.stop();
    this.#parts.open(transactionId);
  }
}
