import type { Observable, Subscription } from 'rxjs';
import { withTimeout } from '../../core/async/withTimeout';
import { AppException, type L10NMessage, mapErrorToFailure, noAnswer, SubmitCancelled, withMessage } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { transactionProgress } from '../model/transactionProgress';
import type { TransactionsService } from '../model/transactionsService';
import type { DepositDraft } from './depositDraft';
import type { OpenDeposits } from './openDeposits';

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

/**
 * What is known of a deposit without a result. `inFrame`, `inTab`: its payment page is open there. `reloaded`: the app was reloaded
 * meanwhile, so the user may have paid. `closed`: the user has closed the page. `unpaid`: the broker has said so since then, but a bank may
 * approve it later.
 */
type Stage = 'inFrame' | 'inTab' | 'reloaded' | 'closed' | 'unpaid';

/** Milliseconds between two questions to the broker. */
const firstInterval = 3000;
const longestInterval = 30_000;
const longestIntervalWhilePaying = 5000;
/** Milliseconds. The form needs the answer only to prevent a second payment. */
const longestCheck = 10_000;

const resultFollows: L10NMessage = { l10NKey: 'payment_status_unknown', defaultValue: '' };

const sayThatResultFollows = (cause: unknown): never => {
  throw new AppException({ message: resultFollows, cause });
};

/** The deposits of one form, from the payment page to the result. */
export class DepositPayment {
  readonly #parts: Parts;
  readonly #signals: Subscription;
  readonly #stages = new Map<string, Stage>();
  #interval = firstInterval;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.#signals = parts.signals.subscribe(() => void this.#poll());
  }

  /** After a reload: shows the result of the last payment page as soon as the broker has one, and until then how to return to its tab. */
  async resume({ transactionId, isPaying = false, tab }: DraftPart): Promise<void> {
    if (transactionId === undefined) return;
    this.#follow(transactionId, isPaying ? 'reloaded' : 'unpaid');
    await this.#check().catch((error: unknown) => this.#parts.log.exception('The last deposit is unknown', error, 'DepositPayment'));
    if (tab && this.#stages.has(transactionId))
      await this.run(transactionId, { ...tab, isFramed: false, isResumed: true }).catch(() => undefined);
  }

  /** Call it before another deposit. A paid one is opened instead. Users who have closed the payment page need not wait for the broker. */
  async isEarlierPaid(): Promise<boolean> {
    try {
      return await this.#check();
    } catch (error) {
      if ([...this.#stages.values()].includes('reloaded')) return sayThatResultFollows(error);
      this.#parts.log.exception('The closed deposit is unknown', error, 'DepositPayment');
      return false;
    }
  }

  /** Why another deposit has failed; says only the reason if an earlier one has no result yet, because that may be paid. */
  explain(error: unknown): AppException {
    const failure = mapErrorToFailure(error);
    if ([...this.#stages.values()].every((stage) => stage === 'unpaid')) return failure;
    return withMessage(failure, failure.l10n.reason ?? resultFollows);
  }

  /** Throws if the user has closed the page without paying, or if nobody can say whether they have paid. */
  async run(transactionId: string, page: Omit<PaymentPage, 'isAnotherUnpaid'>): Promise<void> {
    const { journal, accountId, pay, save } = this.#parts;
    const { url, returnUrl, isFramed } = page;
    // One page at a time: after a reload, the last tab may return while the user is confirming another deposit, which then replaces it.
    const open = this.#openPage;
    if (open !== undefined && page.isResumed) throw new SubmitCancelled();
    if (open !== undefined) this.#stages.set(open, 'closed');
    save({ transactionId, isPaying: true, tab: isFramed ? undefined : { url, returnUrl } });
    journal.add(transactionId, accountId);
    const isAnotherUnpaid = [...this.#stages.keys()].some((id) => id !== transactionId);
    this.#follow(transactionId, isFramed ? 'inFrame' : 'inTab');
    if (await pay({ ...page, isAnotherUnpaid })) return this.#open(transactionId);
    // Another check was faster, or the user has left the form.
    const isOver = (): boolean => !this.#stages.has(transactionId);
    if (isOver()) return;
    this.#follow(transactionId, 'closed');
    if ((await this.#check().catch(sayThatResultFollows)) || isOver()) return;
    save({ transactionId, isPaying: false, tab: undefined });
    journal.remove(transactionId);
    throw new SubmitCancelled();
  }

  dispose(): void {
    for (const id of this.#stages.keys()) this.#parts.journal.leave(id);
    this.#signals.unsubscribe();
    clearTimeout(this.#timer);
    this.#stages.clear();
  }

  /** The deposit whose payment page is open. */
  get #openPage(): string | undefined {
    return [...this.#stages].find(([, stage]) => stage === 'inFrame' || stage === 'inTab')?.[0];
  }

  #follow(transactionId: string, stage: Stage): void {
    this.#stages.set(transactionId, stage);
    this.#interval = firstInterval;
    this.#schedule();
  }

  #schedule(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#poll(), this.#interval);
    this.#interval = Math.min(this.#interval * 1.5, this.#openPage ? longestIntervalWhilePaying : longestInterval);
  }

  /** While a payment page is open, the others have to wait. One in a frame tells its end itself. */
  async #poll(): Promise<void> {
    if (this.#stages.size === 0) return;
    const open = this.#openPage;
    try {
      if (open === undefined) await this.#check();
      else if (this.#stages.get(open) === 'inTab') await this.#check([open]);
    } catch (error) {
      this.#parts.log.exception('Cannot check the unpaid deposit', error, 'DepositPayment');
    }
    if (this.#stages.size > 0) this.#schedule();
  }

  /** Asks the broker, and opens the first deposit with a result. Rejects if the broker does not respond soon. */
  async #check(ids: readonly string[] = [...this.#stages.keys()]): Promise<boolean> {
    const deposits = await withTimeout(
      longestCheck,
      () => Promise.all(ids.map((id) => this.#parts.transactions.details(id))),
      () => new AppException({ message: noAnswer }),
    );
    for (const { id, status } of deposits) {
      const stage = this.#stages.get(id);
      // Another check may have been faster, or a payment page has opened meanwhile.
      if (!stage || (this.#openPage ?? id) !== id) continue;
      if (status === 'unpaid') {
        if (id !== this.#openPage) this.#stages.set(id, 'unpaid');
      } else if (stage === 'unpaid' && transactionProgress(status) === 'failed') {
        // The user has left it unpaid: only a payment would be news.
        this.#stages.delete(id);
      } else {
        this.#open(id);
        return true;
      }
    }
    return false;
  }

  /** The receipt replaces the form, which leaves the other deposits. */
  #open(transactionId: string): void {
    this.#stages.delete(transactionId);
    this.dispose();
    void this.#parts.journal.showReceipt(transactionId);
    this.#parts.open(transactionId);
  }
}
