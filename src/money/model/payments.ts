import { BehaviorSubject, type Observable, type Subscription } from 'rxjs';
import { isAnswerLost } from '../../backend/http/isAnswerLost';
import { AppException, SubmitCancelled } from '../../core/failures';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import type { MoneySender } from './moneySender';
import type { Payment, PaymentRequest } from './payment';
import { isOpen, type JournalEntry, type PaymentJournal } from './paymentJournal';

interface PaymentUnderWay {
  readonly name: string;
  /** The answer takes unusually long: ask the user not to repeat the payment. */
  readonly isLate: boolean;
}

/** A payment in its last state. */
export interface EndedPayment {
  readonly payment: Payment;
  readonly state: Exclude<JournalEntry['state'], 'confirmed' | 'sent'>;
  /** Why it was refused; undefined if it was never sent, or refused in another tab. */
  readonly failure?: unknown;
}

type Outcome<Answer> =
  (EndedPayment & { readonly state: 'accepted'; readonly answer: Answer }) | (EndedPayment & { readonly state: 'refused' | 'unclear' });

interface Parts {
  readonly journal: Pick<PaymentJournal, 'read' | 'write' | 'dispose'>;
  readonly sender: Pick<MoneySender, 'send'>;
  /** Runs work while no other tab does. */
  readonly exclusively: <Result>(work: () => Promise<Result>) => Promise<Result>;
  /** Refreshes histories and balances. */
  readonly onMoved: (payment: Payment) => void;
  /** Shows a message. `isInstead`: because of this payment, the one that the user has just confirmed was not sent. */
  readonly tell: (payment: EndedPayment, isInstead?: boolean) => void;
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

/** Milliseconds. */
const usualAnswer = 8_000;
/** An older payment is not sent after a restart: the user may have paid in another way. */
const maxAge = 600_000;

const isSessionOver = (failure: unknown): boolean => failure instanceof AppException && failure.isOver;

/** Carries out confirmed payments, one at a time in all tabs together, and writes what becomes of them into the journal. */
export class Payments {
  /** Until it has ended, no other payment can be confirmed. */
  readonly underWay = new BehaviorSubject<PaymentUnderWay | undefined>(undefined);
  readonly tell: Parts['tell'];
  readonly #parts: Parts;
  readonly #wakeUps: Subscription;
  #isOver = false;

  constructor(parts: Parts) {
    this.#parts = parts;
    this.tell = parts.tell;
    this.#wakeUps = parts.wakeUps.subscribe(() => void this.resume());
  }

  /**
   * Resolves when the payment has reached its last state. `check` decides whether it can still be sent as the user has confirmed
   * it. Throws `SubmitCancelled` if a payment of another tab came first.
   */
  async confirm<Answer>({ payment, read }: PaymentRequest<Answer>, check = async () => true): Promise<Outcome<Answer>> {
    if (this.underWay.value) throw new SubmitCancelled();
    const confirmedAt = Date.now();
    return this.#inTurn(payment, async () => {
      const entries = await this.#parts.journal.read();
      for (const entry of entries.filter((each) => isOpen(each) || each.since > confirmedAt)) {
        const other = await this.#finish(entry);
        this.tell(other, true);
        // The user may have confirmed the same payment in two tabs.
        if (other.state !== 'refused') throw new SubmitCancelled();
      }
      const earlier = entries.find(
        ({ state, payment: { path, body } }) => state === 'unclear' && path === payment.path && isEqual(body, payment.body),
      );
      const entry = { id: earlier?.id ?? randomId(), payment, since: confirmedAt };
      if (!earlier) await this.#parts.journal.write({ ...entry, state: 'confirmed' });
      if (await check()) return this.#carryOut({ ...entry, state: 'sent' }, read, earlier !== undefined);
      if (!earlier) await this.#parts.journal.write({ ...entry, state: 'refused' });
      return { payment, state: 'refused' };
    });
  }

  /** Finishes a payment whose page was closed or reloaded, and waits for one of another tab. */
  async resume(): Promise<void> {
    const { journal, log } = this.#parts;
    const open = (await journal.read()).find(isOpen);
    if (!open || this.underWay.value || this.#isOver) return;
    await this.#inTurn(open.payment, async () => {
      const entry = (await journal.read()).find(({ id }) => id === open.id);
      if (entry) this.tell(await this.#finish(entry));
    }).catch((error: unknown) => log.exception('The payment stays open', error, 'Payments'));
  }

  dispose(): void {
    this.#isOver = true;
    this.#wakeUps.unsubscribe();
    this.#parts.journal.dispose();
    this.underWay.complete();
  }

  async #inTurn<Result>({ name }: Payment, work: () => Promise<Result>): Promise<Result> {
    const { exclusively, journal } = this.#parts;
    this.underWay.next({ name, isLate: false });
    const late = setTimeout(async () => {
      // This one may still be waiting for that of another tab.
      const open = (await journal.read()).find(isOpen);
      if (open) this.underWay.next({ name: open.payment.name, isLate: true });
    }, usualAnswer);
    try {
      return await exclusively(work);
    } finally {
      clearTimeout(late);
      this.underWay.next(undefined);
    }
  }

  /** Call it in turn, when an entry that is still open belongs to a page that is gone. */
  async #finish(entry: JournalEntry): Promise<EndedPayment> {
    const { payment, state } = entry;
    if (state === 'sent' && Math.abs(Date.now() - entry.since) < maxAge) return this.#carryOut(entry, () => undefined, true);
    const last = state === 'confirmed' ? 'refused' : state === 'sent' ? 'unclear' : state;
    if (last !== state) await this.#parts.journal.write({ ...entry, state: last, since: Date.now() });
    return { payment, state: last };
  }

  async #carryOut<Answer>(entry: JournalEntry, read: (json: unknown) => Answer, isRepeated: boolean): Promise<Outcome<Answer>> {
    const { journal, sender, onMoved } = this.#parts;
    const { id, payment } = entry;
    await journal.write(entry);
    // A payment that has waited for its turn until after the sign-out must not be sent for the next user.
    if (this.#isOver) throw new SubmitCancelled();
    const outcome = await sender.send({ id, payment, read, isRepeated }).then(
      (answer): Outcome<Answer> => ({ payment, state: 'accepted', answer }),
      (failure: unknown): Outcome<Answer> => {
        // The entry stays open, for the next session of this user.
        if (isSessionOver(failure)) throw failure;
        return { payment, state: isAnswerLost(failure) ? 'unclear' : 'refused', failure };
      },
    );
    await journal.write({ ...entry, state: outcome.state, since: Date.now() });
    onMoved(payment);
    return outcome;
  }
}
