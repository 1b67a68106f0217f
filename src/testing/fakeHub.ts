import type { ConnectHub, HubListeners } from '../backend/hub/hubSocket';

interface Call {
  readonly method: string;
  readonly argument: Readonly<Record<string, unknown>>;
}

const success = { accessFailed: 0, exception: null, correlationId: '', localizationKey: '', localizationDefault: '', status: 1 };

/** A hub for tests, which records calls and answers them. */
export class FakeHub {
  readonly calls: Call[] = [];
  isReachable = true;
  attempts = 0;
  /** Creates the response. A promise that never settles leaves the call unanswered. */
  answer: (method: string) => unknown = () => success;
  #listeners: HubListeners | undefined;

  readonly connect: ConnectHub = async (listeners) => {
    this.attempts++;
    if (!this.isReachable) throw new Error('No way to the hub');
    this.#listeners = listeners;
    return {
      invoke: (method, argument) => {
        this.calls.push({ method, argument: JSON.parse(String(argument)) });
        const answer = Promise.resolve(this.answer(method));
        return Promise.race([answer, new Promise((_, reject) => this.#lost.push(reject))]);
      },
      stop: async () => undefined,
    };
  };

  readonly #lost: ((error: Error) => void)[] = [];

  drop(): void {
    const listeners = this.#listeners;
    this.#listeners = undefined;
    for (const lose of this.#lost.splice(0)) lose(new Error('The connection was closed'));
    listeners?.onClose(undefined);
  }

  emit(event: string, ...records: unknown[]): void {
    this.#listeners?.events[event]?.(records);
  }

  get methods(): string[] {
    return this.calls.map(({ method }) => method);
  }

  /** Arguments of all calls of a method. */
  sent(method: string): unknown[] {
    return this.calls.filter((call) => call.method === method).map(({ argument }) => argument.symbols ?? argument);
  }
}
