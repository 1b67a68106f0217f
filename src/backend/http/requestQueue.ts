interface Prefetched {
  readonly running: Promise<unknown>;
  readonly until: number;
}

interface Running {
  readonly end: Promise<unknown>;
  /** Only looks; a change that ended meanwhile makes it old. */
  readonly isRead: boolean;
  isStale?: boolean;
  /** The same, asked for after the change. */
  newer?: Promise<unknown>;
}

/** Lets equal calls share one, and makes all others wait while a blocking one is under way. */
export class RequestQueue {
  readonly #running = new Map<string, Running>();
  readonly #prefetched = new Map<string, Prefetched>();
  readonly #blocking = new Set<Promise<unknown>>();

  /** `key` is the call's full text: a hash could give a call the answer of another one. Without a key it shares with nobody. */
  run<Result>(key: string | undefined, isRead: boolean, work: () => Promise<Result>): Promise<Result> {
    if (key === undefined) return work();
    const early = this.#takePrefetched(key);
    const present = this.#running.get(key);
    // One key always stands for one kind of work.
    if (early) return early as Promise<Result>;
    if (present && !present.isStale) return present.end as Promise<Result>;
    const end = work()
      // Whoever still waits for what is old gets the newer answer: the old one must not be the last that is shown.
      .then((result) => (running.newer as Promise<Result> | undefined)?.catch(() => result) ?? result)
      .finally(() => {
        if (this.#running.get(key) === running) this.#running.delete(key);
      });
    const running: Running = { end, isRead };
    if (present) present.newer = end;
    this.#running.set(key, running);
    return end;
  }

  /** Something has changed at the broker: what was asked for before may be answered as it was. */
  invalidate(): void {
    for (const running of this.#running.values()) running.isStale = running.isRead;
  }

  /** Runs before anybody asks. The first who does within this time gets the result. */
  prefetch<Result>(key: string, time: number, work: () => Promise<Result>): Promise<Result> {
    this.#prefetched.delete(key);
    const running = this.run(key, true, work);
    const early = { running, until: Date.now() + time };
    this.#prefetched.set(key, early);
    running.catch(() => this.#prefetched.get(key) === early && this.#prefetched.delete(key));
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
    this.#prefetched.clear();
  }

  #takePrefetched(key: string): Promise<unknown> | undefined {
    const early = this.#prefetched.get(key);
    this.#prefetched.delete(key);
    return early && Date.now() < early.until ? early.running : undefined;
  }
}
