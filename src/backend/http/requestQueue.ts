interface Early {
  readonly running: Promise<unknown>;
  readonly until: number;
}

/** Lets equal calls share one, and makes all others wait while a blocking one is under way. */
export class RequestQueue {
  readonly #running = new Map<string, Promise<unknown>>();
  readonly #early = new Map<string, Early>();
  readonly #blocking = new Set<Promise<unknown>>();

  /** `key` is the call's full text: a hash could give a call the answer of another one. Without a key it shares with nobody. */
  run<Result>(key: string | undefined, work: () => Promise<Result>): Promise<Result> {
    const present = key === undefined ? undefined : (this.#takeEarly(key) ?? this.#running.get(key));
    // One key always stands for one kind of work.
    if (present) return present as Promise<Result>;
    const running = work().finally(() => {
      if (key !== undefined && this.#running.get(key) === running) this.#running.delete(key);
    });
    if (key !== undefined) this.#running.set(key, running);
    return running;
  }

  /** Runs before anybody asks. The first who does within this time gets the result. */
  runEarly<Result>(key: string, time: number, work: () => Promise<Result>): Promise<Result> {
    this.#early.delete(key);
    const running = this.run(key, work);
    const early = { running, until: Date.now() + time };
    this.#early.set(key, early);
    running.catch(() => this.#early.get(key) === early && this.#early.delete(key));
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
    this.#early.clear();
  }

  #takeEarly(key: string): Promise<unknown> | undefined {
    const early = this.#early.get(key);
    this.#early.delete(key);
    return early && Date.now() < early.until ? early.running : undefined;
  }
}
