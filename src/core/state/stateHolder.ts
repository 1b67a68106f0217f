import { BehaviorSubject, type Observable, Subscription } from 'rxjs';
import { mapErrorToFailure, SubmitCancelled } from '../failures';
import type { Logger } from '../log/logger';
import { CustomState, type StateChange } from './customState';
import { loggedTask } from './loggedTask';

/** Plain objects named by `type`: class names would not survive minification, and logs can mask single fields. */
interface HolderEvent {
  readonly type: string;
}

/** Events with the same members can share one entry of the union. */
type EventNamed<Event, Type> = Event extends { readonly type: infer Types } ? (Type extends Types ? Event : never) : never;

/** One handler per event: the compiler reports a missing one. */
export type Handlers<Event extends HolderEvent> = {
  readonly [Type in Event['type']]: (event: EventNamed<Event, Type>) => void | Promise<void>;
};

/** Everything a holder works with, in one object. */
export interface HolderServices {
  readonly log: Logger;
}

export abstract class StateHolder<Event extends HolderEvent, Data, Services extends HolderServices = HolderServices> {
  /**
   * Tag of this holder in the log. Tags and event names never change, even long or misspelt ones, because support and analytics
   * search the logs for them. docs/log-names.md lists the tags that differ from their class.
   */
  protected abstract readonly name: string;
  /** The log adds it to the types that do not end in `Event`, so that the code can use short ones. */
  protected readonly eventSuffix: string = '';
  protected abstract readonly handlers: Handlers<Event>;

  protected readonly services: Services;
  protected readonly log: Logger;
  readonly #states: BehaviorSubject<CustomState<Data>>;
  readonly #subscriptions = new Subscription();
  #isDisposed = false;

  /** `first` is added automatically. */
  constructor(services: Services, start: StateChange<Data> = {}, first?: Event) {
    this.services = services;
    this.log = services.log;
    this.#states = new BehaviorSubject(CustomState.initial(start));
    if (first) {
      queueMicrotask(() => {
        if (!this.#isDisposed) void this.#run(first, true);
      });
    }
  }

  get state(): CustomState<Data> {
    return this.#states.value;
  }

  get states(): Observable<CustomState<Data>> {
    return this.#states;
  }

  /** Bound, so that it can be passed on. Never rejects: an error becomes the error state. */
  add = (event: Event): Promise<void> => this.#run(event, false);

  /**
   * For forms: like `add`, but rejects on failure and leaves the state as it is, so that the form can show the error at its
   * fields.
   */
  send = async (event: Event): Promise<void> => {
    await this.#handle(event);
  };

  /** The screen is gone: nothing may navigate any more. */
  protected get isDisposed(): boolean {
    return this.#isDisposed;
  }

  dispose(): void {
    this.log.info('[onDispose]', this.name);
    this.#isDisposed = true;
    this.#subscriptions.unsubscribe();
    this.#states.complete();
  }

  /** The event as it appears in the log. */
  protected describe(event: Event): string {
    return this.log.mask(event);
  }

  protected change(change: StateChange<Data>): void {
    if (this.#isDisposed) return;
    const next = this.state.copyWith(change);
    this.log.debug(() => `onTransition: ${this.state.status} ${this.state.revision} → ${next.status} ${next.revision}`, this.name);
    this.#states.next(next);
  }

  /** Does nothing without data, or if no member changes. */
  protected changeData(patch: Partial<Data>): void {
    const data = this.state.data;
    if (data === undefined || data === null) return;
    const isUnchanged = (Object.keys(patch) as (keyof Data)[]).every((key) => Object.is(data[key], patch[key]));
    if (!isUnchanged) this.change({ data: { ...data, ...patch } });
  }

  /** Converts an external stream into events, until the holder is disposed. */
  protected follow<Value>(source: Observable<Value>, toEvent: (value: Value) => Event): void {
    this.#subscriptions.add(source.subscribe((value) => void this.#run(toEvent(value), true)));
  }

  async #run(event: Event, isBackground: boolean): Promise<void> {
    try {
      await this.#handle(event);
    } catch (error) {
      if (error instanceof SubmitCancelled) return;
      this.change({ isLoading: false, error: mapErrorToFailure(error), isBackground });
    }
  }

  #handle(event: Event): Promise<void> {
    const handle = this.handlers[event.type as Event['type']] as (event: Event) => void | Promise<void>;
    const { log, name: tag } = this;
    const type = event.type.endsWith('Event') ? event.type : event.type + this.eventSuffix;
    return loggedTask({ log, tag, event: type, describe: () => this.describe({ ...event, type }) }, () => handle(event));
  }
}
