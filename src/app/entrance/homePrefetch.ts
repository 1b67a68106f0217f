import { CallFailure } from '../../backend/http/chain';
import { HttpsException } from '../../backend/http/failures';

const isTimeout = (error: unknown): boolean =>
  error instanceof HttpsException && error.cause instanceof CallFailure && error.cause.kind === 'timeout';

/** Prefetches the first page's data while the user types the access code. */
export class HomePrefetch {
  /** Ends when the accounts are there. */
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
   * To be awaited before the accounts are requested: the prefetch may be opening a new client's first ones, and a second
   * request would open more. Its failures are left to that request, except a timeout: the user has waited long enough.
   */
  async settled(): Promise<void> {
    await this.#running.catch((error: unknown) => {
      if (isTimeout(error)) throw error;
    });
  }
}
