import { delay } from './delay';

const readyTimeout = 3_000;

/** A question to the broker. Its answer may change while the app runs, so it is asked again now and then. */
export abstract class Inquiry {
  #isAnswered = false;
  #isUnderWay = false;
  #last: Promise<void> = Promise.resolve();
  #ready: Promise<void> = Promise.resolve();

  get isAnswered(): boolean {
    return this.#isAnswered;
  }

  /** Rejects without an answer. */
  protected abstract load(): Promise<void>;

  /** Resolves when the broker has answered once, or after a timeout: no page waits longer. */
  get ready(): Promise<void> {
    return this.#ready;
  }

  /** Starts a request unless one is running. Resolves with its end, or after a timeout. Never rejects. */
  ask(): Promise<void> {
    if (this.#isUnderWay) return this.#last;
    this.#isUnderWay = true;
    const request = this.load()
      .then(
        () => {
          this.#isAnswered = true;
        },
        () => undefined,
      )
      .finally(() => {
        this.#isUnderWay = false;
      });
    this.#last = Promise.race([request, delay(readyTimeout)]);
    // Pages use the last answer while a newer one is on its way.
    if (!this.#isAnswered) this.#ready = this.#last;
    return this.#last;
  }
}
