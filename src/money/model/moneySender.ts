import { BehaviorSubject } from 'rxjs';
import type { HttpClient } from '../../backend/http/httpClient';
import { isAnswerLost } from '../../backend/http/isAnswerLost';
import type { ApiRequest } from '../../backend/http/request';
import { AppException, SubmitCancelled } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import { interruptedPayment } from './interruptedPayment';
import type { Payment, SentPayment } from './payment';
import { refusedPayment } from './refusedPayment';
import type { SentPayments } from './sentPayments';

interface PaymentUnderWay {
  readonly name: string;
  /** The response takes unusually long: tell the user not to repeat the payment. */
  readonly isLate: boolean;
}

interface Sending<Answer> {
  readonly read: (json: unknown) => Answer;
  /** Aborted when the user leaves the form. An unsent payment is then cancelled, and the outcome of a sent one is shown as a message. */
  readonly signal: AbortSignal;
}

/**
 * `acceptedElsewhere`: another tab has sent it, and the payment that the user has just confirmed here was not sent.
 * `unknown`: the response was unreadable, or the payment is too old to be resent.
 */
export type PaymentOutcome =
  { readonly kind: 'accepted' | 'acceptedElsewhere' | 'unknown' } | { readonly kind: 'refused'; readonly failure: unknown };

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly sent: Pick<SentPayments, 'find' | 'add' | 'remove'>;
  readonly userId: string | undefined;
  /** Refreshes histories and balances. */
  readonly onMoved: (payment: Payment) => void;
  /** Shows the outcome to a user who has left the form. */
  readonly tell: (payment: Payment, outcome: PaymentOutcome) => void;
  readonly log: Logger;
}

const usualAnswer = 8_000;
/** An older payment is not resent after a restart: the user no longer expects it. */
const maxAge = 600_000;

const accepted: PaymentOutcome = { kind: 'accepted' };
const unknown: PaymentOutcome = { kind: 'unknown' };
const outcomeOf = (failure: unknown): PaymentOutcome => (isAnswerLost(failure) ? unknown : { kind: 'refused', failure });

const isCancelled = (failure: unknown): boolean => failure instanceof AppException && failure.isOver;

/** Sends payments, one at a time, and retries each with the same `Request-ID` until the broker responds. The broker executes each id once. */
export class MoneySender {
  readonly underWay = new BehaviorSubject<PaymentUnderWay | undefined>(undefined);
  readonly #parts: Parts;
  #unanswered: SentPayment | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Throws `SubmitCancelled`, without sending anything, while another payment is in progress. */
  async send<Answer>(payment: Payment, { signal, ...how }: Sending<Answer>): Promise<Answer> {
    if (this.underWay.value) throw new SubmitCancelled();
    const sent = { id: randomId(), sentAt: Date.now(), payment };
    let first: SentPayment = sent;
    const beforeSending = async (): Promise<void> => {
      first = await this.#enter(sent);
      if (first.id !== sent.id) throw new SubmitCancelled();
      // The user has just left: a reload must not send it either.
      if (signal.aborted) this.#leave(sent.id);
      else this.#unanswered = sent;
    };
    try {
      const answer = await this.#deliver(sent, { ...how, signal, beforeSending });
      if (signal.aborted) this.#tell(payment, accepted);
      return answer;
    } catch (failure) {
      if (signal.aborted && isCancelled(failure)) this.#unanswered = undefined;
      // The form could only call it an error, although the money may have moved.
      const isUnclear = isAnswerLost(failure);
      if (first.id !== sent.id) void this.#finish(first, first.id === this.#unanswered?.id ? 'accepted' : 'acceptedElsewhere');
      else if (signal.aborted || isUnclear) this.#tell(payment, outcomeOf(failure));
      throw signal.aborted || isUnclear ? new SubmitCancelled() : failure;
    }
  }

  /** Call it once after the start: finishes a payment that was interrupted by a reload or by the end of the session. */
  async resume(): Promise<void> {
    const sent = (await this.#parts.sent.find()) ?? interruptedPayment.take(this.#parts.userId);
    if (sent && !this.underWay.value) await this.#finish(sent);
  }

  dispose(): void {
    const { userId } = this.#parts;
    const sent = this.#unanswered;
    if (sent && userId !== undefined) interruptedPayment.keep({ userId, sent });
    this.underWay.complete();
  }

  async #deliver<Answer>(
    { id, payment }: SentPayment,
    { read, ...control }: Omit<Sending<Answer>, 'signal'> & Pick<ApiRequest, 'signal' | 'beforeSending' | 'isResumed'>,
  ): Promise<Answer> {
    const { name, path, body } = payment;
    const late = setTimeout(() => this.underWay.next({ name, isLate: true }), usualAnswer);
    this.underWay.next({ name, isLate: false });
    try {
      const answer = await this.#parts.client.send(
        { area: 'payments', path, method: 'POST', bearer: 'user', body, refusals: refusedPayment, requestId: id, ...control },
        read,
      );
      this.#unanswered = undefined;
      this.#leave(id);
      this.#parts.onMoved(payment);
      return answer;
    } catch (error) {
      // If the outcome is unknown, the next attempt has to keep the id.
      if (!isAnswerLost(error)) this.#leave(id);
      if (!isCancelled(error)) this.#parts.onMoved(payment);
      if (!isAnswerLost(error) && !isCancelled(error) && this.#unanswered?.id === id) this.#unanswered = undefined;
      throw error;
    } finally {
      clearTimeout(late);
      this.underWay.next(undefined);
    }
  }

  /** Resolves with the payment in progress: this one, or an earlier one of another tab or from before a reload. */
  async #enter(sent: SentPayment): Promise<SentPayment> {
    try {
      return await this.#parts.sent.add(sent);
    } catch (error) {
      this.#parts.log.exception('Cannot store the payment in progress', error, 'MoneySender');
      return sent;
    }
  }

  #leave(id: string): void {
    this.#parts.sent
      .remove(id)
      .catch((error: unknown) => this.#parts.log.exception('Cannot remove the finished payment', error, 'MoneySender'));
  }

  async #finish(sent: SentPayment, success: 'accepted' | 'acceptedElsewhere' = 'accepted'): Promise<void> {
    this.#unanswered = sent;
    const isExpected = Math.abs(Date.now() - sent.sentAt) < maxAge;
    const outcome = isExpected
      ? await this.#deliver(sent, { read: () => undefined, isResumed: true }).then((): PaymentOutcome => ({ kind: success }), outcomeOf)
      : unknown;
    this.#leave(sent.id);
    this.#tell(sent.payment, outcome);
  }

  #tell(payment: Payment, outcome: PaymentOutcome): void {
    const isNothing = outcome.kind === 'refused' && isCancelled(outcome.failure);
    if (!isNothing) this.#parts.tell(payment, outcome);
  }
}
