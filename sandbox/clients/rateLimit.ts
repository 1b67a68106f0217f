import type { Clock } from '../clock';

const minute = 60_000;
const day = 24 * 60 * minute;

interface Limits {
  readonly aMinute: number;
  readonly aDay?: number;
}

/** Counts events per key. */
export class RateLimit {
  readonly #clock: Clock;
  readonly #limits: Limits;
  readonly #times = new Map<string, number[]>();

  constructor(clock: Clock, limits: Limits) {
    this.#clock = clock;
    this.#limits = limits;
  }

  reached(key: string): boolean {
    const { aMinute, aDay = Number.POSITIVE_INFINITY } = this.#limits;
    return this.#within(minute, key).length >= aMinute || this.#within(day, key).length >= aDay;
  }

  count(key: string): void {
    this.#times.set(key, [...this.#within(day, key), this.#clock.now()]);
  }

  clear(): void {
    this.#times.clear();
  }

  #within(span: number, key: string): number[] {
    const since = this.#clock.now() - span;
    return (this.#times.get(key) ?? []).filter((time) => time > since);
  }
}
