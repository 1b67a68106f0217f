import { CallFailure } from '../../backend/http/chain';
import { HttpsException } from '../../backend/http/failures';

const isUnanswered = (error: unknown): boolean =>
  error instanceof HttpsException && error.cause instanceof CallFailure && error.cause.kind === 'timeout';

/** What was begun while the access code is typed. */
export class EarlyStart {
  #accounts: Promise<unknown> = Promise.resolve();

  begin(accounts: Promise<unknown>): void {
    this.#accounts = accounts;
    accounts.catch(() => {
      if (this.#accounts === accounts) this.#accounts = Promise.resolve();
    });
  }

  /**
   * Settled once a new client has their first accounts: whoever asks for the list before would open others. What failed is
   * asked for again; only who is waiting when the broker's time is up is told so, in place of waiting as long again.
   */
  async accounts(): Promise<void> {
    await this.#accounts.catch((error: unknown) => {
      if (isUnanswered(error)) throw error;
    });
  }
}
