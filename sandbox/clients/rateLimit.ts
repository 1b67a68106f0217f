import type { Clock } from '../clock';

/** Counts events per key within the last minute. */
export class RateLimit {
  readonly #most: number;
  readonly #clock: Clock;
  readonly #times = new Map<string, number[]>();

  constructor(most: number, clock: Clock) {
    this.#most = most;
    this.#clock = clock;
  }

  reached(key: string): boolean {
    return this.#recent(key).length >= this.#most;
  }

  count(key: string): void {
    this.#times.set(key, [...this.#recent(key), this.#clock.now()]);
  }

  clear(): void {
    this.#times.clear();
  }

  #recent(key: string): number[] {
    const since = this.#clock.now() - 60_000;
    return (this.#times.get(key) ?? []).filter((time) => time > since);
  }
}
