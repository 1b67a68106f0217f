import type { State } from './state';

/** Holds the state, so that a reset can exchange it below everybody who reads it. */
export class Store {
  state: State;

  constructor(state: State) {
    this.state = state;
  }

  /** The next number of a kind of id; starts after the seed data. */
  next(kind: string): number {
    const number = (this.state.counters[kind] ?? 0) + 1;
    this.state.counters[kind] = number;
    return number;
  }
}
