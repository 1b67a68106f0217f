import { BehaviorSubject, type Observable, type Subscription } from 'rxjs';
import { mayBeDone } from '../../backend/http/callOutcome';
import { preferExclusive } from '../../core/async/exclusively';
import { AppException, SubmitCancelled } from '../../core/failures';
import { isEqual } from '../../core/isEqual';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import { optionalText, required } from '../../core/wire/json';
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
  /** Runs work while no other tab does. Rejects if that takes longer than `patience`, in milliseconds. */
  readonly exclusively: <Result>(work: () => Promise<Result>, patience?: number) => Promise<Result>;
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
/** Longer than other tabs need to look into the journal. */
const patience = 300;
/**
 * A tab that sleeps keeps the lock. Longer than a first attempt: after that only the broker's answer ends a payment, and every tab
 * gets the same.
 */
const longestWait = 60_000;

const isSessionOver = (failure: unknown): boolean => failure instanceof AppException && failure.isOver;

/** Every accepted payment has a transaction, a transfer one at each end. */
function readAnswer(value: unknown): void {
  const { transactionId, transactionOutId } = required(value, 'map', 'payment');
  required(optionalText(transactionId ?? transactionOutId, 'transactionId'), 'string', 'transactionId');
}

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
   * it. Throws `SubmitCancelled` if another payment is in progress.
   */
  async confirm<Answer>({ payment, read }: PaymentRequest<Answer>, check = async () => true): Promise<Outcome<Answer>> {
    if (this.underWay.value) throw new SubmitCancelled();
    const { journal, exclusively } = this.#parts;
    let before: readonly JournalEntry[] = [];
    let isInTurn = false;
    const carryOut = async (): Promise<Outcome<Answer>> => {
      isInTurn = true;
      // The user may have confirmed the same payment in two tabs.
      if (await this.#tellOthers(before, true)) throw new SubmitCancelled();
      const earlier = (await journal.read()).find(
        ({ state, payment: { path, body } }) => state === 'unclear' && path === payment.path && isEqual(body, payment.body),
      );
      const entry = { id: earlier?.id ?? randomId(), payment, since: Date.now() };
      if (!earlier) await journal.write({ ...entry, state: 'confirmed' });
      const isStillRight = await check();
      // If this tab has slept, another one may have ended the payment.
      const isEnded = !earlier && !(await journal.read()).some(({ id, state }) => id === entry.id && state === 'confirmed');
      if (isStillRight && !isEnded) return this.#carryOut({ ...entry, state: 'sent' }, read, earlier !== undefined);
      if (!earlier) await journal.write({ ...entry, state: 'refused' });
      return { payment, state: 'refused' };
    };
    try {
      return await this.#inTurn(payment, carryOut, async (work) => {
        before = await journal.read();
        return exclusively(work, patience);
      });
    } catch (error) {
      if (isInTurn) throw error;
      // Nobody else is paying: the browser has no locks, or has put a tab to sleep that holds one.
      if ((await this.#newsSince(before)).length === 0) return this.#inTurn(payment, carryOut, (work) => work());
      void this.#follow(before, true);
      throw new SubmitCancelled();
    }
  }

  /** Finishes a payment whose page was closed or reloaded, and waits for one of another tab. */
  async resume(): Promise<void> {
    await this.#follow(await this.#parts.journal.read(), false);
  }

  dispose(): void {
    this.#isOver = true;
    this.#wakeUps.unsubscribe();
    this.#parts.journal.dispose();
    this.underWay.complete();
  }

  /** Payments that are open or have ended since the journal was read before. Not by the clock, which may be put back. */
  async #newsSince(before: readonly JournalEntry[]): Promise<readonly JournalEntry[]> {
    const isKnown = ({ id, state, since }: JournalEntry): boolean =>
      before.some((each) => each.id === id && each.state === state && each.since === since);
    return (await this.#parts.journal.read()).filter((entry) => isOpen(entry) || !isKnown(entry));
  }

  /** Waits until the payment of another tab has ended, and tells what has become of it. */
  async #follow(before: readonly JournalEntry[], isInstead: boolean): Promise<void> {
    const { exclusively, log } = this.#parts;
    const [other] = await this.#newsSince(before);
    if (!other || this.underWay.value || this.#isOver) return;
    const tell = () => this.#tellOthers(before, isInstead);
    await this.#inTurn(other.payment, tell, (work) => preferExclusive(exclusively, work, longestWait)).catch((error: unknown) =>
      log.exception('The payment stays open', error, 'Payments'),
    );
  }

  /** Call it in turn. Tells what has become of the payments of other tabs. Resolves with whether one was accepted. */
  async #tellOthers(before: readonly JournalEntry[], isInstead: boolean): Promise<boolean> {
    let isAccepted = false;
    for (const entry of await this.#newsSince(before)) {
      const other = await this.#finish(entry);
      this.tell(other, isInstead);
      isAccepted ||= other.state === 'accepted';
    }
    return isAccepted;
  }

  async #inTurn<Result>({ name }: Payment, work: () => Promise<Result>, exclusively = this.#parts.exclusively<Result>): Promise<Result> {
    this.underWay.next({ name, isLate: false });
    const late = setTimeout(() => this.underWay.next({ name, isLate: true }), usualAnswer);
    try {
      return await exclusively(async () => {
        // By now another user may have signed in.
        if (this.#isOver) throw new SubmitCancelled();
        return work();
      });
    } finally {
      clearTimeout(late);
      this.underWay.next(undefined);
    }
  }

  /** The last state of an entry. If it is still open although this tab has its turn, its page is gone. */
  async #finish(entry: JournalEntry): Promise<EndedPayment> {
    const { payment, state } = entry;
    if (state === 'sent' && Math.abs(Date.now() - entry.since) < maxAge) return this.#carryOut(entry, readAnswer, true);
    const last = state === 'confirmed' ? 'refused' : state === 'sent' ? 'unclear' : state;
    if (last !== state) await this.#parts.journal.write({ ...entry, state: last, since: Date.now() });
    return { payment, state: last };
  }

  async #carryOut<Answer>(entry: JournalEntry, read: (json: unknown) => Answer, isRepeated: boolean): Promise<Outcome<Answer>> {
    const { journal, sender, onMoved } = this.#parts;
    const { id, payment } = entry;
    await journal.write(entry);
    if (this.#isOver) throw new SubmitCancelled();
    const outcome = await sender.send({ id, payment, read, isRepeated }).then(
      (answer): Outcome<Answer> => ({ payment, state: 'accepted', answer }),
      (failure: unknown): Outcome<Answer> => {
        // The entry stays open, for the next session of this user.
        if (isSessionOver(failure)) throw failure;
        return { payment, state: mayBeDone(failure) ? 'unclear' : 'refused', failure };
      },
    );
    await journal.write({ ...entry, state: outcome.state, since: Date.now() });
    onMoved(payment);
    return outcome;
  }
}
