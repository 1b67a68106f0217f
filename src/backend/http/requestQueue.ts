interface Prefetched {
  readonly running: Promise<unknown>;
  readonly until: number;
}

interface Running {
  readonly end: Promise<unknown>;
  /** A read. It becomes stale when a write finishes while it is in flight. */
  readonly isRead: boolean;
  isStale?: boolean;
  /** The same read, started after that write. */
  newer?: Promise<unknown>;
}

/** Deduplicates equal calls, and holds back all others while a blocking call is running. */
export class RequestQueue {
  readonly #running = new Map<string, Running>();
  readonly #prefetched = new Map<string, Prefetched>();
  readonly #blocking = new Set<Promise<unknown>>();

  /**
   * `key` is the full text of the call: with a hash, two different calls could share a response. Calls without a key are
   * never shared.
   */
  run<Result>(key: string | undefined, isRead: boolean, work: () => Promise<Result>): Promise<Result> {
    if (key === undefined) return work();
    const early = this.#takePrefetched(key);
    const present = this.#running.get(key);
    // The cast is safe: equal keys always stand for the same kind of call.
    if (early) return early as Promise<Result>;
    if (present && !present.isStale) return present.end as Promise<Result>;
    const end = work()
      // Callers of a stale read get the newer response, so that the old one is never shown last.
      .then((result) => (running.newer as Promise<Result> | undefined)?.catch(() => result) ?? result)
      .finally(() => {
        if (this.#running.get(key) === running) this.#running.delete(key);
      });
    const running: Running = { end, isRead };
    if (present) present.newer = end;
    this.#running.set(key, running);
    return end;
  }

  /** Marks running reads as stale after a write: the broker may answer them with the old state. */
  invalidate(): void {
    for (const running of this.#running.values()) running.isStale = running.isRead;
  }

  /** Starts a read before it is needed. The first equal call within `time` gets the result. */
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

  /** Calls of the next session must not share responses with those of this one. */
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
