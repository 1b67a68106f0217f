import type { Observable } from 'rxjs';
import { AppException, SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import type { TransactionsService } from '../model/transactionsService';
import type { DepositDraft } from './depositDraft';
import type { OpenDeposits } from './openDeposits';
import { UnpaidDeposits } from './unpaidDeposits';

type DraftPart = Pick<DepositDraft, 'transactionId' | 'isPaying' | 'tab'>;

export interface PaymentPage {
  readonly url: string;
  readonly returnUrl: string;
  /** Otherwise it opens in a tab of its own. */
  readonly isFramed: boolean;
  /** The user has opened it before a reload. */
  readonly isResumed?: boolean | undefined;
  /** An earlier deposit may be paid meanwhile: its message must be shown. */
  readonly isAnotherUnpaid: boolean;
}

interface Parts {
  readonly transactions: Pick<TransactionsService, 'details'>;
  /** Emits when money may have moved. */
  readonly signals: Observable<unknown>;
  /** Shows the payment page. Resolves with whether it reached its end by itself, which only a framed one can. */
  readonly pay: (page: PaymentPage) => Promise<boolean>;
  readonly journal: Pick<OpenDeposits, 'add' | 'leave' | 'showReceipt' | 'remove'>;
  readonly accountId: string;
  /** Stores what is needed after a reload. */
  readonly save: (part: DraftPart) => void;
  /** Shows the result of a deposit. */
  readonly open: (transactionId: string) => void;
  readonly log: Logger;
}

const sayThatResultFollows = (cause: unknown): never => {
  throw new AppException({ message: { l10NKey: 'payment_status_unknown', defaultValue: '' }, cause });
};

/** The payment pages of one form, and the deposits that were left unpaid. */
export class DepositPayment {
  readonly #parts: Parts;
  readonly #unpaid: UnpaidDeposits;
  #current: string | undefined;
  /** The user does not know its result yet. */
  #unsettled: string | undefined;
  /** The app was reloaded while the last payment page was open, and the broker has not said yet whether the user had paid. */
  #isResumed = false;

  constructor(parts: Parts) {
    const { transactions, signals, log } = parts;
    this.#parts = parts;
    this.#unpaid = new UnpaidDeposits({ transactions, signals, log, onPaid: (id) => this.#open(id), current: () => this.#current });
  }

  /** After a reload: shows the result of the last payment page as soon as the broker has one, and until then how to return to its tab. */
  async resume({ transactionId, isPaying = false, tab }: DraftPart): Promise<void> {
    if (transactionId === undefined) return;
    this.#isResumed = isPaying;
    this.#unpaid.follow(transactionId, isPaying);
    const { log } = this.#parts;
    await this.isEarlierPaid().catch((error: unknown) => log.exception('The last deposit is unknown', error, 'DepositPayment'));
    const isOver = !this.#unpaid.isFollowed || this.#current !== undefined;
    if (tab && !isOver) await this.run(transactionId, { ...tab, isFramed: false, isResumed: true }).catch(() => undefined);
  }

  /** Call it before another deposit. A paid one is opened instead. Users who have closed the payment page need not wait for the broker. */
  async isEarlierPaid(): Promise<boolean> {
    try {
      const isPaid = await this.#unpaid.isAnyPaid();
      this.#isResumed = false;
      return isPaid;
    } catch (error) {
      if (this.#isResumed) return sayThatResultFollows(error);
      this.#parts.log.exception('The closed deposit is unknown', error, 'DepositPayment');
      return false;
    }
  }

  /** Throws if the user has closed the page without paying, or if nobody can say whether they have paid. */
  async run(transactionId: string, page: Omit<PaymentPage, 'isAnotherUnpaid'>): Promise<void> {
    const { journal, accountId, pay, save } = this.#parts;
    const { url, returnUrl, isFramed } = page;
    save({ transactionId, isPaying: true, tab: isFramed ? undefined : { url, returnUrl } });
    journal.add(transactionId, accountId);
    this.#current = transactionId;
    this.#unsettled = transactionId;
    const isAnotherUnpaid = this.#unpaid.isFollowed;
    if (!isFramed) this.#unpaid.follow(transactionId, true);
    const isDone = await pay({ ...page, isAnotherUnpaid });
    this.#current = undefined;
    if (isDone) {
      this.#open(transactionId);
      return;
    }
    this.#unpaid.follow(transactionId, true);
    if (await this.#unpaid.isAnyPaid().catch(sayThatResultFollows)) return;
    // Another check was faster, or the user has left the form.
    if (this.#unsettled !== transactionId) return;
    this.#unsettled = undefined;
    save({ transactionId, isPaying: false, tab: undefined });
    journal.remove(transactionId);
    throw new SubmitCancelled();
  }

  dispose(): void {
    if (this.#unsettled) this.#parts.journal.leave(this.#unsettled);
    this.#unsettled = undefined;
    this.#unpaid.dispose();
  }

  #open(transactionId: string): void {
    this.#unpaid.stop();
    this.#unsettled = undefined;
    void this.#parts.journal.showReceipt(transactionId);
    this.#parts.open(transactionId);
  }
}
