import { BehaviorSubject, filter, type Observable, Subject, type Subscription } from 'rxjs';
import { isBrokerDown, isFinalRefusal, isOutcomeUnknown, mayBeDone } from '../../backend/http/callOutcome';
import { preferExclusive } from '../../core/async/exclusively';
import { withTimeout } from '../../core/async/withTimeout';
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
  /** When it was sent or has ended, if another page has sent it: the user must not take it for a new one. */
  readonly at?: Date;
  /** When it was accepted, if that was before the user confirmed it: this confirmation has sent nothing. */
  readonly acceptedBefore?: Date;
  /** If it is unclear: the broker was down and has said that nothing was changed, so the user need not check the history. */
  readonly isDown?: boolean;
  /** If it is unclear: its `Request-ID`. */
  readonly id?: string;
  /** If it is unclear: times of transactions that are none of it, by id. Undefined if they are unknown. */
  readonly others?: ReadonlyMap<string, Date> | undefined;
}

type Outcome<Answer> = EndedPayment &
  (
    | { readonly state: 'accepted'; readonly answer: Answer }
    | { readonly state: 'accepted'; readonly acceptedBefore: Date }
    | { readonly state: 'refused' | 'unclear' }
  );

interface Parts {
  readonly journal: Pick<PaymentJournal, 'read' | 'write' | 'noteReceipt' | 'dispose'>;
  readonly sender: Pick<MoneySender, 'send' | 'isIdempotent' | 'prepare'>;
  /** The latest transactions of the payment's account: their times by id. */
  readonly latest: (payment: Payment) => Promise<ReadonlyMap<string, Date>>;
  /** Runs work while no other tab does. Rejects if that takes longer than `timeout`, in milliseconds. */
  readonly exclusively: <Result>(work: () => Promise<Result>, timeout?: number) => Promise<Result>;
  /** Refreshes histories and balances. */
  readonly onMoved: (payment: Payment) => void;
  /**
   * Shows a message, and returns whether it could. `isInstead`: because of this payment, the one that the user has just confirmed
   * was not sent.
   */
  readonly showOutcome: (payment: EndedPayment, isInstead?: boolean) => boolean;
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
}

/** Milliseconds. */
const usualAnswer = 8_000;
/** For so long the user waits for a payment. It is never sent later: they may have paid in another way. */
const longestPayment = 120_000;
/** Only for telling an earlier payment from a new one. */
const longestLookup = 10_000;
/** Longer than other tabs need to look into the journal. */
const lockTimeout = 300;
/** A tab that sleeps keeps the lock. Longer than a first attempt: later ones have the same id in all tabs, and get the same answer. */
const longestWait = 60_000;

const none: ReadonlyMap<string, Date> = new Map();

const timeLeft = ({ since }: Pick<JournalEntry, 'since'>): number => longestPayment - Math.abs(Date.now() - since);

/** The last state of a payment that was confirmed, but not sent. */
const unsent = ({ wasUnclear }: Pick<JournalEntry, 'wasUnclear'>): 'unclear' | 'refused' => (wasUnclear ? 'unclear' : 'refused');

const isSessionOver = (failure: unknown): boolean => failure instanceof AppException && failure.isOver;

/** Every accepted payment has a transaction, a transfer one at each end. */
function readTransactionId(value: unknown): string {
  const { transactionId, transactionOutId } = required(value, 'map', 'payment');
  return required(optionalText(transactionId ?? transactionOutId, 'transactionId'), 'string', 'transactionId');
}

interface Course<Answer> extends Omit<PaymentRequest<Answer>, 'payment'>, Pick<EndedPayment, 'others'> {
  /** Its page is gone, and nobody waits beside a form: only the broker's answer to this id tells what has become of it. */
  readonly isRepeated: boolean;
}

/**
 * Carries out confirmed payments, one at a time in all tabs together, and writes what becomes of them into the journal.
 *
 * | State | What happens | Next state | The user reads |
 * |---|---|---|---|
 * | `confirmed` | the amount is still allowed, and as much will arrive as shown | `sent` | a busy form |
 * | | one of both has changed | `refused` | what has changed |
 * | | its page was reloaded, or slept | `refused` | "not carried out" |
 * | `sent` | the broker accepts it | `accepted` | the receipt |
 * | | the same, but the history had this transaction before | `accepted` | "already accepted at 10:15. Nothing was sent now." |
 * | | the broker refuses it | `refused` | "not carried out", and why |
 * | | the broker is down, and says that nothing was changed | `unclear`, `isDown` | "service unavailable" |
 * | | no response for two minutes, an unreadable one, or an error of a gateway | `unclear` | "check the history before you repeat it" |
 * | | its page is reloaded, or the session ends | `sent` | the next page sends it again, until the two minutes are over |
 * | `unclear` | the user confirms the same payment again | `confirmed`, `wasUnclear` | a busy form |
 *
 * With `wasUnclear` it has the id of the first attempt, which the broker may have executed. `refused` then needs the broker's final
 * refusal, and `accepted` a history that shows whether the transaction is new: otherwise it is `unclear` again. Users who have left the
 * form read the last state in a message.
 *
 * A broker that may execute an id twice gets no payment again: it becomes `unclear` instead. Its refusal is then only about the last
 * attempt, and another form first asks to check the history.
 */
export class Payments {
  /** Until it has ended, no other payment can be confirmed. */
  readonly underWay = new BehaviorSubject<PaymentUnderWay | undefined>(undefined);
  /** Was accepted after the user had left its form. */
  readonly acceptedLate = new Subject<Payment>();
  readonly #parts: Parts;
  readonly #wakeUps: Subscription;
  /** Unclear payments that were not repeated at first, so that the user could check the history. */
  readonly #asked = new Set<string>();
  #isOver = false;

  constructor(parts: Parts) {
    this.#parts = parts;
    // Not `resume`: an unread receipt may still be opening. Not during a payment: it may end while the journal is read.
    this.#wakeUps = parts.wakeUps
      .pipe(filter(() => !this.underWay.value))
      .subscribe(async () => this.#follow(await parts.journal.read(), false));
  }

  /** Whether the broker executes a payment once that was unclear and is confirmed again. */
  get isIdempotent(): boolean {
    return this.#parts.sender.isIdempotent();
  }

  /**
   * Resolves when the payment has reached its last state. `check` decides whether it can still be sent as the user has confirmed
   * it. `retryOf`: the same form has confirmed it before, so the user means the same payment and not another equal one. Throws
   * `SubmitCancelled` if another payment is in progress.
   */
  async confirm<Answer>(
    { payment, read, hasReceipt }: PaymentRequest<Answer>,
    check = async () => true,
    retryOf?: EndedPayment,
  ): Promise<Outcome<Answer>> {
    if (this.underWay.value) throw new SubmitCancelled();
    const { journal, sender, exclusively } = this.#parts;
    let known: readonly JournalEntry[] = [];
    let isInTurn = false;
    const carryOut = async (): Promise<Outcome<Answer>> => {
      isInTurn = true;
      // The user may have confirmed the same payment in two tabs.
      if (await this.#showOtherOutcomes(known, true)) throw new SubmitCancelled();
      const entries = await journal.read();
      // Another tab may have repeated it.
      const own = entries.find(({ id }) => id === retryOf?.id);
      if (own?.state === 'accepted') return { payment, state: 'accepted', acceptedBefore: new Date(own.since) };
      const isUnclear = ({ state, payment: { path, body } }: JournalEntry): boolean =>
        state === 'unclear' && path === payment.path && isEqual(body, payment.body);
      const earlier = own?.state === 'refused' ? undefined : [retryOf, ...entries.filter(isUnclear)].find((each) => each?.id !== undefined);
      const wasUnclear = earlier !== undefined;
      const isDown = earlier?.isDown === true;
      const entry = { id: earlier?.id ?? randomId(), payment, since: Date.now(), wasUnclear, isDown };
      // Whoever comes back from the history is in a new form again.
      const wasAsked = this.#asked.delete(entry.id);
      // It may be paid twice, and the user has not read that in this form.
      if (earlier && 'since' in earlier && !wasAsked && !sender.isIdempotent()) {
        this.#asked.add(earlier.id);
        return { payment, state: 'unclear', id: earlier.id, at: new Date(earlier.since) };
      }
      await journal.write({ ...entry, state: 'confirmed' });
      const lookup = wasUnclear ? (retryOf?.others ?? this.#latest(payment)) : none;
      const [isStillRight, others] = await Promise.all([check(), lookup, sender.prepare()]);
      // If this tab has slept, the user has gone on without this payment, and another tab may have ended it.
      const isWaiting = (await journal.read()).some(({ id, state }) => id === entry.id && state === 'confirmed');
      if (isStillRight && isWaiting && timeLeft(entry) > 0)
        return this.#carryOut(
          { ...entry, state: 'sent', isIdempotent: sender.isIdempotent() },
          { read, hasReceipt, isRepeated: false, others },
        );
      const state = unsent(entry);
      if (isWaiting) await journal.write({ ...entry, state });
      return { payment, state, id: entry.id, others, isDown };
    };
    try {
      return await this.#inTurn(payment, carryOut, async (work) => {
        known = await journal.read();
        return exclusively(work, lockTimeout);
      });
    } catch (error) {
      if (isInTurn) throw error;
      // Nobody else is paying: the browser has no locks, or has put a tab to sleep that holds one.
      if ((await this.#changedSince(known)).length === 0) return this.#inTurn(payment, carryOut, (work) => work());
      void this.#follow(known, true);
      throw new SubmitCancelled();
    }
  }

  /** Shows a message. The next user of the device must not read it. */
  readonly showOutcome = (ended: EndedPayment, isInstead?: boolean): void => {
    if (ended.state === 'accepted') this.acceptedLate.next(ended.payment);
    if (!this.#isOver && this.#parts.showOutcome(ended, isInstead)) this.noteReceipt(ended.payment, 'told');
  };

  /** The user has read its receipt, or a message about it. In turn, so that no payment is lost that another tab writes down. */
  noteReceipt(payment: Payment, state: 'told' | 'read'): void {
    const { exclusively, journal } = this.#parts;
    void preferExclusive(exclusively, () => journal.noteReceipt(payment, state), lockTimeout);
  }

  /** Finishes a payment whose page was closed or reloaded, waits for one of another tab, and tells what the last session left unread. */
  async resume(): Promise<void> {
    const entries = await this.#parts.journal.read();
    const read = entries.filter(({ isUnread }) => !isUnread);
    await this.#follow(read, false);
  }

  dispose(): void {
    this.#isOver = true;
    this.#wakeUps.unsubscribe();
    this.#parts.journal.dispose();
    this.underWay.complete();
  }

  /** Payments that are open or have ended since the journal was read before. Not by the clock, which may be put back. */
  async #changedSince(before: readonly JournalEntry[]): Promise<readonly JournalEntry[]> {
    const isKnown = ({ id, state, since }: JournalEntry): boolean =>
      before.some((each) => each.id === id && each.state === state && each.since === since);
    return (await this.#parts.journal.read()).filter((entry) => isOpen(entry) || !isKnown(entry));
  }

  /** Waits until the payment of another tab has ended, and tells what has become of it. */
  async #follow(before: readonly JournalEntry[], isInstead: boolean): Promise<void> {
    const { exclusively, log } = this.#parts;
    const changed = await this.#changedSince(before);
    const other = changed.find(isOpen) ?? changed[0];
    if (!other || this.underWay.value || this.#isOver) return;
    const show = () => this.#showOtherOutcomes(before, isInstead);
    // What has ended only has to be told.
    const wait = isOpen(other) ? longestWait : lockTimeout;
    await this.#inTurn(other.payment, show, (work) => preferExclusive(exclusively, work, wait)).catch((error: unknown) =>
      log.exception('The payment stays open', error, 'Payments'),
    );
  }

  /** Call it in turn. Tells what has become of the payments of other tabs. Resolves with whether one was accepted. */
  async #showOtherOutcomes(before: readonly JournalEntry[], isInstead: boolean): Promise<boolean> {
    let isAccepted = false;
    for (const entry of await this.#changedSince(before)) {
      const other = await this.#finish(entry);
      this.showOutcome({ ...other, at: new Date(entry.since) }, isInstead);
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
    const { payment, state, isUnread } = entry;
    if (state === 'sent' && timeLeft(entry) > 0)
      return this.#carryOut(entry, { read: readTransactionId, isRepeated: true, others: entry.wasUnclear ? undefined : none });
    const last = state === 'confirmed' ? unsent(entry) : state === 'sent' ? 'unclear' : state;
    // Keeps the time of an old success or refusal, so that the next sign-out does not take it for unread again.
    const since = last === state && state !== 'unclear' ? entry.since : Date.now();
    if (last !== state || isUnread) await this.#parts.journal.write({ ...entry, state: last, since, isUnread: false });
    return { payment, state: last };
  }

  async #latest(payment: Payment): Promise<ReadonlyMap<string, Date> | undefined> {
    const { latest, log } = this.#parts;
    return withTimeout(
      longestLookup,
      () => latest(payment),
      () => new Error('The history is late'),
    ).catch((error: unknown) => {
      log.exception('Nobody can say whether the payment is new', error, 'Payments');
      return undefined;
    });
  }

  async #carryOut<Answer>(entry: JournalEntry, { read, hasReceipt, isRepeated, others }: Course<Answer>): Promise<Outcome<Answer>> {
    const { journal, sender, onMoved } = this.#parts;
    const { id, payment, wasUnclear, isDown: wasDown } = entry;
    await journal.write(entry);
    if (this.#isOver) throw new SubmitCancelled();
    const readBoth = (json: unknown) => ({ transactionId: readTransactionId(json), answer: read(json) });
    const outcome = await sender.send({ ...entry, read: readBoth, isRepeated, giveUpAfter: timeLeft(entry) }).then(
      ({ transactionId, answer }): Outcome<Answer> => {
        // Rather unclear than a success that the user takes for another payment. Brokers without ids accept only new ones.
        if (!others && sender.isIdempotent(true)) return { payment, state: 'unclear', id };
        const acceptedBefore = others?.get(transactionId);
        return { payment, state: 'accepted', answer, ...(acceptedBefore && { acceptedBefore }) };
      },
      (failure: unknown): Outcome<Answer> => {
        // The entry stays open, for the next session of this user.
        if (isSessionOver(failure)) throw failure;
        const isIdempotent = sender.isIdempotent(entry.isIdempotent);
        // Without the failure: "Please try again later" would be wrong.
        if (!isIdempotent && mayBeDone(failure)) return { payment, state: 'unclear', id, others };
        const state = mayBeDone(failure) || (wasUnclear && !(isIdempotent && isFinalRefusal(failure))) ? 'unclear' : 'refused';
        const isDown = wasUnclear ? wasDown === true && !isOutcomeUnknown(failure) : isBrokerDown(failure);
        return { payment, state, failure, id, others, isDown };
      },
    );
    const isUnread = hasReceipt === true && outcome.state === 'accepted' && !outcome.acceptedBefore;
    await journal.write({ ...entry, state: outcome.state, since: Date.now(), isDown: outcome.isDown === true, isUnread });
    onMoved(payment);
    return outcome;
  }
}
