import type { State } from './state';

/** Holds the state, so that a reset can replace it for all its readers. */
export class Store {
  state: State;

  constructor(state: State) {
    this.state = state;
  }

  /** Next id of a kind; continues after the seed data. */
  next(kind: string): number {
    const number = (this.state.counters[kind] ?? 0) + 1;
    this.state.counters[kind] = number;
    return number;
  }
}
