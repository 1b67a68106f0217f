const patience = 3_000;

/** A question to the broker that is asked until it was answered once. */
export class Inquiry {
  readonly #put: () => Promise<unknown>;
  #isAnswered = false;
  #underWay: Promise<void> | undefined;
  #wait: Promise<void> = Promise.resolve();

  /** `put` fails when there is no answer. */
  constructor(put: () => Promise<unknown>) {
    this.#put = put;
  }

  /** The question last put was answered, or takes longer than anybody should wait for a page. */
  get ready(): Promise<void> {
    return this.#wait;
  }

  /** Puts the question, unless the answer is there or on its way. Never fails. */
  readonly ask = (): Promise<void> => {
    if (this.#isAnswered || this.#underWay) return this.#wait;
    const underWay = this.#put()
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
    this.#wait = Promise.race([underWay, new Promise<void>((resolve) => setTimeout(resolve, patience))]);
    return this.#wait;
  };
}
