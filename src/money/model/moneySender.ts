import type { HttpClient } from '../../backend/http/httpClient';
import type { JournalEntry } from './paymentJournal';
import { refusalsOf } from './paymentRefusals';

interface Sending<Answer> extends Pick<JournalEntry, 'id' | 'payment'> {
  readonly read: (json: unknown) => Answer;
  /** It may have been sent before, so that only the broker's answer to this id tells what has become of it. */
  readonly isRepeated: boolean;
  /** Milliseconds for which the user waits for the answer. */
  readonly patience: number;
}

/** Sends payments, each with its id until the broker has answered or the user waits no longer. */
export class MoneySender {
  readonly #client: Pick<HttpClient, 'send'>;

  constructor(client: Pick<HttpClient, 'send'>) {
    this.#client = client;
  }

  send<Answer>({ id, payment, read, isRepeated, patience }: Sending<Answer>): Promise<Answer> {
    const { path, body } = payment;
    return this.#client.send(
      {
        area: 'payments',
        path,
        method: 'POST',
        bearer: 'user',
        body,
        refusals: refusalsOf(payment),
        requestId: id,
        isResumed: isRepeated,
        giveUpAfter: patience,
      },
      read,
    );
  }
}
