import type { Clock } from '../clock';
import type { Code } from './state';
import type { Store } from './store';

const life = 10 * 60_000;
const maxWrongAttempts = 5;

/** Confirmation codes. The sandbox sends nothing; codes appear in the console. */
export class Codes {
  readonly #store: Store;
  readonly #clock: Clock;

  constructor(store: Store, clock: Clock) {
    this.#store = store;
    this.#clock = clock;
  }

  send(purpose: Code['purpose'], receivers: readonly string[]): void {
    const time = this.#clock.now();
    const codes = receivers.map((receiver): Code => ({ time, receiver, purpose, code: '123456', used: false, wrongAttempts: 0 }));
    this.#store.state.codes = [...codes, ...this.#store.state.codes].slice(0, 500);
  }

  /** Whether one of the open codes is meant. Too many wrong attempts invalidate them, otherwise anybody could try all codes. */
  check(purpose: Code['purpose'], receivers: readonly string[], code: string): boolean {
    const open = this.#open(purpose, receivers);
    if (open.some((each) => each.code === code)) return true;
    for (const each of open) each.used = ++each.wrongAttempts >= maxWrongAttempts;
    return false;
  }

  /** Consumes a code and invalidates the other open codes of the same request. */
  use(purpose: Code['purpose'], receivers: readonly string[]): void {
    for (const each of this.#open(purpose, receivers)) each.used = true;
  }

  #open(purpose: Code['purpose'], receivers: readonly string[]): Code[] {
    const oldest = this.#clock.now() - life;
    return this.#store.state.codes.filter(
      (each) => !each.used && each.purpose === purpose && each.time > oldest && receivers.includes(each.receiver),
    );
  }
}
