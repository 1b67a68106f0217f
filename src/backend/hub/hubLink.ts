import { BehaviorSubject, filter, firstValueFrom, merge, type Observable, Subject, take, timer } from 'rxjs';
import { withTimeout } from '../../core/async/withTimeout';
import { type AppException, mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { AnswerLostFailure, HubUnavailableFailure, LoginFailure } from './hubFailures';
import type { ConnectHub, HubListeners, HubSocket } from './hubSocket';

export type LinkStatus = 'connecting' | 'reconnecting' | 'authorizing' | 'connected' | 'disconnected' | 'failed';

interface LinkState {
  readonly name: LinkStatus;
  readonly failure?: AppException;
}

interface HubLinkOptions {
  readonly connect: ConnectHub;
  readonly events: HubListeners['events'];
  /** Goes before all other calls of a connection. A LoginFailure keeps the socket open and is tried again. */
  readonly login?: (call: HubSocket['invoke']) => Promise<void>;
  /** Ends a pause between two attempts: the network is back, the page is seen again. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
  readonly tag: string;
}

const waitLimit = 45_000;
const pauseStep = 2_000;
const longestPause = 30_000;
/** A connection that ends sooner did not work: a server that accepts and closes must not be hammered. */
const worksAfter = 5_000;

const inProgress: ReadonlySet<LinkState['name']> = new Set(['connecting', 'reconnecting', 'authorizing']);

/** Keeps one hub connected for as long as it is wanted and sends its calls one after another. */
export class HubLink {
  readonly state = new BehaviorSubject<LinkState>({ name: 'connecting' });

  readonly #options: HubLinkOptions;
  readonly #end = new Subject<void>();
  #isDisposed = false;
  #socket: HubSocket | undefined;
  #queue: Promise<unknown> = Promise.resolve();

  constructor(options: HubLinkOptions) {
    this.#options = options;
    void this.#run();
  }

  get isConnected(): boolean {
    return !this.#isDisposed && this.state.value.name === 'connected';
  }

  /** Waits for a connection that is being set up; fails at once while there is none. */
  async call(method: string, argument: unknown): Promise<unknown> {
    await this.#settled();
    const answer = this.#queue.then(() => {
      const socket = this.#socket;
      const { name, failure } = this.state.value;
      if (!socket || name !== 'connected') throw name === 'failed' && failure ? failure : new HubUnavailableFailure(failure);
      return this.#invoke(socket, method, argument);
    });
    this.#queue = answer.catch(() => undefined);
    return answer;
  }

  dispose(): void {
    if (this.#isDisposed) return;
    this.#isDisposed = true;
    this.#end.next();
    this.state.complete();
    this.#options.log.info('Connect is disposed.', this.#options.tag);
    this.#socket?.stop().catch(() => undefined);
  }

  async #run(): Promise<void> {
    let attempt = 0;
    for (let isFirst = true; !this.#isDisposed; isFirst = false) {
      await this.#pause(attempt);
      if (this.#isDisposed) return;
      this.#change({ name: isFirst ? 'connecting' : 'reconnecting' });
      let worked = false;
      try {
        worked = await this.#session();
        this.#change({ name: 'disconnected' });
      } catch (error) {
        this.#options.log.info(() => `No connection: ${error}`, this.#options.tag);
        this.#change({ name: 'disconnected', failure: mapErrorToFailure(error) });
      }
      attempt = worked ? 0 : attempt + 1;
    }
  }

  /** From connecting to the close. Resolves with whether the connection worked. */
  async #session(): Promise<boolean> {
    let connectedAt: number | undefined;
    const closed = new Subject<void>();
    let isClosed = false;
    const socket = await this.#options.connect({
      events: this.#options.events,
      onClose: () => {
        isClosed = true;
        this.#socket = undefined;
        closed.next();
      },
    });
    try {
      if (isClosed || this.#isDisposed) return false;
      this.#socket = socket;
      await this.#login(socket, closed);
      // Both change while the login is under way.
      if ((isClosed as boolean) || this.#isDisposed) return false;
      connectedAt = Date.now();
      this.#change({ name: 'connected' });
      await firstValueFrom(merge(closed, this.#end), { defaultValue: undefined });
      return Date.now() - connectedAt >= worksAfter;
    } finally {
      this.#socket = undefined;
      socket.stop().catch(() => undefined);
    }
  }

  async #login(socket: HubSocket, closed: Observable<void>): Promise<void> {
    const { login, log, tag } = this.#options;
    if (!login) return;
    this.#change({ name: 'authorizing' });
    for (let attempt = 1; ; attempt++) {
      try {
        await login((method, argument) => this.#invoke(socket, method, argument));
        log.info('Login success.', tag);
        return;
      } catch (error) {
        if (!(error instanceof LoginFailure)) throw error;
        // A disabled account is refused each time; once is enough to know.
        if (attempt === 1) log.exception('Login refused', error, tag);
        this.#change({ name: 'failed', failure: error });
      }
      await this.#pause(attempt, closed);
      if (this.#socket !== socket || this.#isDisposed) return;
    }
  }

  async #invoke(socket: HubSocket, method: string, argument: unknown): Promise<unknown> {
    this.#options.log.debug(`Action: ${method}`, this.#options.tag);
    try {
      return await withTimeout(
        waitLimit,
        () => socket.invoke(method, argument),
        () => new AnswerLostFailure(),
      );
    } catch (error) {
      // With the socket gone, the answer may have been on its way.
      throw this.#socket === socket ? error : new AnswerLostFailure({ cause: error });
    }
  }

  async #settled(): Promise<void> {
    if (!inProgress.has(this.state.value.name)) return;
    const settled = this.state.pipe(
      filter(({ name }) => !inProgress.has(name)),
      take(1),
    );
    await firstValueFrom(merge(settled, timer(waitLimit), this.#end), { defaultValue: undefined });
  }

  /** Attempt n begins n × 2 s after the one before. */
  async #pause(attempt: number, ...ends: Observable<unknown>[]): Promise<void> {
    if (attempt === 0) return;
    await firstValueFrom(merge(timer(Math.min(attempt * pauseStep, longestPause)), this.#options.wakeUps, this.#end, ...ends), {
      defaultValue: undefined,
    });
  }

  #change(state: LinkState): void {
    if (this.#isDisposed) return;
    this.#options.log.debug(() => `state: ${state.name}`, this.#options.tag);
    this.state.next(state);
  }
}
