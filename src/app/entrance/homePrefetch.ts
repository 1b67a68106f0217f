import { CallFailure } from '../../backend/http/chain';
import { HttpsException } from '../../backend/http/failures';

const isTimeout = (error: unknown): boolean =>
  error instanceof HttpsException && error.cause instanceof CallFailure && error.cause.kind === 'timeout';

/** Prefetches the data of the first page while the user types the access code. */
export class HomePrefetch {
  /** Resolves when the accounts are loaded. */
  readonly #prefetch: () => Promise<unknown>;
  #running: Promise<unknown> = Promise.resolve();

  constructor(prefetch: () => Promise<unknown>) {
    this.#prefetch = prefetch;
  }

  start(): void {
    const running = this.#prefetch();
    this.#running = running;
    running.catch(() => {
      if (this.#running === running) this.#running = Promise.resolve();
    });
  }

  /**
   * Wait for it before requesting the accounts: the prefetch may be opening a new user's first ones, and a second request
   * would open more. Failures are ignored, because that request repeats them; only a timeout rejects, so that the user does
   * not wait twice.
   */
  async settled(): Promise<void> {
    await this.#running.catch((error: unknown) => {
      if (isTimeout(error)) throw error;
    });
  }
}
