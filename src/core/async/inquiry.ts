import { delay } from './delay';

const readyTimeout = 3_000;

/** A question that the broker is asked until it has answered once. */
export abstract class Inquiry {
  #isAnswered = false;
  #underWay: Promise<void> | undefined;
  #wait: Promise<void> = Promise.resolve();

  /** Rejects without an answer. */
  protected abstract load(): Promise<void>;

  /** Resolves when the broker has answered, or after a timeout: no page waits longer. */
  get ready(): Promise<void> {
    return this.#wait;
  }

  /** Starts a request unless there is an answer or one is running. Never rejects. */
  ask(): Promise<void> {
    if (this.#isAnswered || this.#underWay) return this.#wait;
    const underWay = this.load()
      .then(
        () => {
          this.#isAnswered = true;
        },
        () => undefined,
      )
      .finally(() => {
        this.#underWay = undefined;
      });
    this.#underWay = underWay;
    this.#wait = Promise.race([underWay, delay(readyTimeout)]);
    return this.#wait;
  }
}
