import type { Clock } from '../clock';
import type { SandboxSettings } from '../settings';
import type { Step } from './state';
import type { Store } from './store';

type Wanted = Step extends infer Each ? (Each extends Step ? Omit<Each, 'at'> : never) : never;

/** Scheduled future events. They are part of the state, so a restart loses none. */
export class Schedule {
  readonly #store: Store;
  readonly #clock: Clock;
  readonly #settings: SandboxSettings;

  constructor(store: Store, clock: Clock, settings: SandboxSettings) {
    this.#store = store;
    this.#clock = clock;
    this.#settings = settings;
  }

  after(seconds: number, step: Wanted): void {
    const at = this.#clock.now() + (seconds * 1000) / this.#settings.speed;
    this.#store.state.steps.push({ ...step, at } as Step);
  }

  /** Cancels the steps scheduled for a movement or client. */
  cancel(id: string, field?: string): void {
    this.#store.state.steps = this.#store.state.steps.filter(
      (step) => step.id !== id || (field !== undefined && step.kind === 'client' && step.field !== field),
    );
  }

  /** Removes and returns the due steps, oldest first. */
  takeDue(): Step[] {
    const now = this.#clock.now();
    const due = this.#store.state.steps.filter((step) => step.at <= now).sort((a, b) => a.at - b.at);
    if (due.length > 0) this.#store.state.steps = this.#store.state.steps.filter((step) => step.at > now);
    return due;
  }
}
