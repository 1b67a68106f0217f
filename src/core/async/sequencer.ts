/** Runs async tasks one after another, in the order they were queued. A failed task does not stop the next one. */
export class Sequencer {
  #last: Promise<unknown> = Promise.resolve();

  run<Result>(task: () => Promise<Result> | Result): Promise<Result> {
    const result = this.#last.then(task);
    this.#last = result.catch(() => undefined);
    return result;
  }

  /** Resolves when every task queued so far has settled. */
  get settled(): Promise<unknown> {
    return this.#last;
  }
}
