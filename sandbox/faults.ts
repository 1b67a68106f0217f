import { randomUUID } from 'node:crypto';
import type { Clock } from './clock';

export interface Fault {
  readonly id: string;
  readonly kind: string;
  /** Remaining uses; missing = unlimited. */
  times?: number;
  /** End in milliseconds since 1970; missing = never. */
  readonly until?: number;
  readonly clientId?: string;
  readonly [key: string]: unknown;
}

/** Failures requested in the console or by a test, until they are used up, expired or removed. */
export class Faults {
  #faults: Fault[] = [];
  readonly #clock: Clock;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  add({ seconds, ...rest }: { kind: string; seconds?: number; [key: string]: unknown }): Fault {
    const fault: Fault = { ...rest, id: randomUUID(), ...(seconds === undefined ? {} : { until: this.#clock.now() + seconds * 1000 }) };
    this.#faults.unshift(fault);
    return fault;
  }

  list(): readonly Fault[] {
    const now = this.#clock.now();
    this.#faults = this.#faults.filter((fault) => (fault.until ?? Infinity) > now && (fault.times ?? 1) > 0);
    return this.#faults;
  }

  /** Returns the newest matching fault and counts one use. */
  take(kind: string, fits: (fault: Fault) => boolean): Fault | undefined {
    const fault = this.list().find((each) => each.kind === kind && fits(each));
    if (fault?.times !== undefined) fault.times--;
    return fault;
  }

  remove(id: string): boolean {
    const before = this.#faults.length;
    this.#faults = this.#faults.filter((fault) => fault.id !== id);
    return this.#faults.length < before;
  }

  clear(): void {
    this.#faults = [];
  }
}
