import { delay } from './delay';

const readyTimeout = 3_000;

/** Something that the broker is asked for until it has answered once. */
export abstract class Inquiry {
  #isAnswered = false;
  #underWay: Promise<void> | undefined;
  #wait: Promise<void> = Promise.resolve();

  /** Fails when there is no answer. */
  protected abstract load(): Promise<void>;

  /** The broker has answered, or takes longer than anybody should wait for a page. */
  get ready(): Promise<void> {
    return this.#wait;
  }

  /** Asks, unless the answer is there or on its way. Never fails. */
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
