import type { HttpClient } from '../../backend/http/httpClient';
import type { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import type { JournalEntry } from './paymentJournal';
import { refusalsOf } from './paymentRefusals';

interface Sending<Answer> extends Pick<JournalEntry, 'id' | 'payment' | 'isIdempotent'> {
  readonly read: (json: unknown) => Answer;
  /** It may have been sent before, so that only the broker's answer to this id tells what has become of it. */
  readonly isRepeated: boolean;
  /** Milliseconds for which the user waits for the answer. */
  readonly giveUpAfter: number;
}

/**
 * Sends payments with their id: until the broker has answered or the user waits no longer, if the broker says that it executes each id
 * once. Otherwise only once, and never again after a reload.
 */
export class MoneySender {
  readonly #client: Pick<HttpClient, 'send'>;
  readonly #configuration: Pick<RemoteConfiguration, 'ask' | 'isAnswered' | 'bool'>;

  constructor(client: Pick<HttpClient, 'send'>, configuration: Pick<RemoteConfiguration, 'ask' | 'isAnswered' | 'bool'>) {
    this.#client = client;
    this.#configuration = configuration;
  }

  /** Asks again for a configuration that was lost at the start. Resolves after some seconds in any case. */
  async prepare(): Promise<void> {
    if (!this.#configuration.isAnswered) await this.#configuration.ask();
  }

  /** Whether the broker says that it executes each id once. Until the configuration has loaded, `before` counts. */
  isIdempotent(before = false): boolean {
    return this.#configuration.isAnswered ? this.#configuration.bool('idempotent_payments') : before;
  }

  send<Answer>({ id, payment, read, isRepeated, isIdempotent, giveUpAfter }: Sending<Answer>): Promise<Answer> {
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
        isRepeatable: () => this.isIdempotent(isIdempotent),
        giveUpAfter,
      },
      read,
    );
  }
}
