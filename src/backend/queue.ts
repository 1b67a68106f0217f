/** Lets equal calls share one, and makes all others wait while a blocking one is under way. */
export class RequestQueue {
  readonly #running = new Map<string, Promise<unknown>>();
  readonly #blocking = new Set<Promise<unknown>>();

  /** `key` is the call's full text: a hash could give a call the answer of another one. Without a key it shares with nobody. */
  run<Result>(key: string | undefined, work: () => Promise<Result>): Promise<Result> {
    const present = key === undefined ? undefined : this.#running.get(key);
    // One key always stands for one kind of work.
    if (present) return present as Promise<Result>;
    const running = work().finally(() => {
      if (key !== undefined && this.#running.get(key) === running) this.#running.delete(key);
    });
    if (key !== undefined) this.#running.set(key, running);
    return running;
  }

  async block<Result>(work: () => Promise<Result>): Promise<Result> {
    const running = work();
    this.#blocking.add(running);
    try {
      return await running;
    } finally {
      this.#blocking.delete(running);
    }
  }

  get isBlocked(): boolean {
    return this.#blocking.size > 0;
  }

  async unblocked(): Promise<void> {
    while (this.isBlocked) await Promise.allSettled(this.#blocking);
  }

  /** Calls of the next session share nothing with those of the last one. */
  forget(): void {
    this.#running.clear();
  }
}
