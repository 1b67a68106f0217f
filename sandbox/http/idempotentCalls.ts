import type { Outcome } from '../clients/state';
import type { Store } from '../clients/store';
import type { Clock } from '../clock';
import { Failure } from './failure';

const day = 86_400_000;

type Answer = object | string;

/**
 * Executes each `Request-ID` once and remembers the response for a day, client errors included. A duplicate that arrives while
 * the first call is still running waits for its response. Server errors changed nothing and are not remembered.
 */
export class IdempotentCalls {
  readonly #store: Store;
  readonly #clock: Clock;
  readonly #running = new Map<string, Promise<Answer>>();

  constructor(store: Store, clock: Clock) {
    this.#store = store;
    this.#clock = clock;
  }

  /** The response to an earlier call with this id, or undefined if there was none. */
  known(id: string): Promise<Answer> | undefined {
    const outcome = this.#outcomes[id];
    return outcome && !this.#isExpired(outcome) ? answerOf(outcome) : this.#running.get(id);
  }

  async once(id: string, execute: () => Answer | Promise<Answer>): Promise<Answer> {
    const known = this.known(id);
    if (known) return known;
    const call = this.#execute(id, execute);
    this.#running.set(id, call);
    return call.finally(() => this.#running.delete(id));
  }

  get #outcomes(): Record<string, Outcome> {
    return this.#store.state.outcomes;
  }

  readonly #isExpired = ({ at }: Outcome): boolean => this.#clock.now() - at > day;

  async #execute(id: string, execute: () => Answer | Promise<Answer>): Promise<Answer> {
    for (const [old, outcome] of Object.entries(this.#outcomes)) if (this.#isExpired(outcome)) delete this.#outcomes[old];
    const at = this.#clock.now();
    try {
      const answer = await execute();
      this.#outcomes[id] = { at, answer };
      return answer;
    } catch (error) {
      if (error instanceof Failure && error.status < 500) this.#outcomes[id] = { at, refusal: error.parts };
      throw error;
    }
  }
}

async function answerOf({ answer, refusal }: Outcome): Promise<Answer> {
  if (refusal) throw new Failure(...refusal);
  return answer ?? {};
}
