import { BehaviorSubject, filter, firstValueFrom, merge, NEVER, type Observable, Subject, skip, take, timer } from 'rxjs';
import { jitter } from '../../core/async/jitter';
import { linear, retry } from '../../core/async/retry';
import { withTimeout } from '../../core/async/withTimeout';
import { type AppException, mapErrorToFailure } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { CallQueue } from './callQueue';
import { AnswerLostFailure, HubUnavailableFailure, UserLoginFailure } from './hubFailures';
import type { ConnectHub, HubListeners, HubSocket } from './hubSocket';

/** `checking`: was connected, and waits for a sign that the socket is still alive. */
export type LinkStatus = 'connecting' | 'reconnecting' | 'authorizing' | 'connected' | 'checking' | 'disconnected' | 'failed';

interface LinkState {
  readonly name: LinkStatus;
  readonly failure?: AppException;
}

interface HubLinkOptions {
  readonly connect: ConnectHub;
  readonly events: HubListeners['events'];
  /** Runs before all other calls of a connection. After a `UserLoginFailure` the socket stays open and the login is retried. */
  readonly login?: (call: HubSocket['invoke']) => Promise<void>;
  /** A harmless call, by which a silent connection shows that it is alive. */
  readonly ping?: (call: HubSocket['invoke']) => Promise<unknown>;
  /** Whether a response says that the server has forgotten the login. Then the connection is replaced. */
  readonly isLoggedOut?: (response: unknown) => boolean;
  /** End a retry delay early: the network is back, or the page is visible again. */
  readonly wakeUps: Observable<unknown>;
  readonly log: Logger;
  readonly tag: string;
}

export interface CallOptions {
  readonly timeout?: number;
  /** Goes before the calls that are already waiting, and ends the pause before a new connection. */
  readonly isUrgent?: boolean;
}

const answerTimeout = 45_000;
/** Everything waits for the login, so a lost reply must not hold it up for long: a new connection is faster. */
const loginTimeout = 10_000;
/** After a shorter silence, the connection needs no check. */
const trustedSilence = 5_000;
/** After a longer one it has usually died: a new connection is faster than a check that gets no answer. */
const checkedSilence = 60_000;
const checkTimeout = 3_000;
const delays = { step: 2_000, longest: 30_000 };
/** A shorter connection counts as failed, so that a server that accepts and closes is not flooded with attempts. */
const worksAfter = 5_000;
/** Longest random pause in milliseconds before a closed connection is replaced. */
const maxJitter = 2_000;

interface RetryPlan extends Pick<Parameters<typeof retry>[1], 'until' | 'onError'> {
  readonly wakeUp?: Observable<unknown>;
}

const inProgress: ReadonlySet<LinkState['name']> = new Set(['connecting', 'reconnecting', 'authorizing', 'checking']);

/** Keeps a connection to one hub open until it is disposed, and sends its calls in sequence. */
export class HubLink {
  readonly state = new BehaviorSubject<LinkState>({ name: 'connecting' });

  readonly #options: HubLinkOptions;
  readonly #end = new Subject<void>();
  readonly #hurries = new Subject<void>();
  #isDisposed = false;
  #socket: HubSocket | undefined;
  #lastMessageAt = Date.now();
  /** Ends the current connection, as if the server had closed it. */
  #drop = (): void => undefined;
  readonly #calls = new CallQueue();

  constructor(options: HubLinkOptions) {
    this.#options = options;
    void this.#run();
  }

  get isConnected(): boolean {
    return !this.#isDisposed && this.state.value.name === 'connected';
  }

  /**
   * Waits while a connection is being established; fails at once while there is none, unless it is urgent. A call that could not be
   * sent within `timeout` milliseconds is never sent: then it fails with a `HubUnavailableFailure`.
   */
  async call(method: string, argument: unknown, { timeout = answerTimeout, isUrgent = false }: CallOptions = {}): Promise<unknown> {
    const since = Date.now();
    // While the phone sleeps, timers and `performance.now()` stand still.
    const waited = (): number => Math.abs(Date.now() - since);
    if (isUrgent) this.hurry();
    await this.#settled(timeout, isUrgent);
    const send = async (): Promise<unknown> => {
      const socket = this.#socket;
      const { name, failure } = this.state.value;
      if (!socket || name !== 'connected') throw name === 'failed' && failure ? failure : new HubUnavailableFailure(failure);
      if (waited() > timeout) throw new HubUnavailableFailure();
      const response = await this.#invoke(socket, method, argument);
      if (this.#options.isLoggedOut?.(response)) this.#renew();
      return response;
    };
    const failure = (): Error => new HubUnavailableFailure();
    return this.#calls.run(send, { isUrgent, timeout: timeout - waited(), failure });
  }

  /** Somebody waits for the connection: ends the pause before the next attempt. */
  hurry(): void {
    this.#hurries.next();
  }

  /** Replaces the connection at once. Calls wait for the new one. */
  #renew(): void {
    if (!this.isConnected) return;
    this.#change({ name: 'checking' });
    this.#drop();
  }

  /**
   * Checks a silent connection: one that died while the page was hidden or offline looks the same. Calls wait for the answer, and
   * without one for a new connection.
   */
  async check(): Promise<void> {
    const socket = this.#socket;
    const { ping, isLoggedOut } = this.#options;
    const silence = Math.abs(Date.now() - this.#lastMessageAt);
    if (!socket || !ping || !this.isConnected || silence < trustedSilence) return;
    if (silence > checkedSilence) return this.#renew();
    this.#change({ name: 'checking' });
    // An error of the server is a sign of life, too.
    const isAlive = await ping((method, argument) => this.#invoke(socket, method, argument, checkTimeout)).then(
      (response) => !isLoggedOut?.(response),
      (error: unknown) => !(error instanceof AnswerLostFailure),
    );
    if (this.#socket !== socket) return;
    if (isAlive) this.#change({ name: 'connected' });
    else this.#drop();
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
    let isFirst = true;
    const connect = async (): Promise<void> => {
      this.#change({ name: isFirst ? 'connecting' : 'reconnecting' });
      isFirst = false;
      let worked = false;
      try {
        worked = await this.#session();
        // One that worked is replaced at once, and calls wait for it.
        if (!worked) this.#change({ name: 'disconnected' });
      } catch (error) {
        this.#options.log.info(() => `No connection: ${error}`, this.#options.tag);
        this.#change({ name: 'disconnected', failure: mapErrorToFailure(error) });
      }
      if (!worked) throw new HubUnavailableFailure();
    };
    while (!this.#isDisposed) {
      await this.#retry(connect, { until: () => this.#isDisposed, wakeUp: this.#hurries }).catch(() => undefined);
      // The server has closed it, and perhaps those of all other clients: they must not return in the same moment.
      if (this.#isDisposed || this.state.value.name === 'checking') continue;
      const pause = this.#wait(Math.random() * maxJitter, this.#hurries);
      this.#change({ name: 'reconnecting' });
      await pause;
    }
  }

  /** Runs from connecting until the connection closes. Resolves with whether it worked. */
  async #session(): Promise<boolean> {
    let connectedAt: number | undefined;
    const closed = new Subject<void>();
    let isClosed = false;
    const onClose = (): void => {
      // A dead socket closes late, when there is a new one.
      if (isClosed) return;
      isClosed = true;
      this.#socket = undefined;
      closed.next();
    };
    const timed = (handler: HubListeners['events'][string]) => (records: readonly unknown[]) => {
      this.#lastMessageAt = Date.now();
      handler(records);
    };
    const events = Object.fromEntries(Object.entries(this.#options.events).map(([method, handler]) => [method, timed(handler)]));
    const socket = await this.#options.connect({ events, onClose });
    try {
      if (isClosed || this.#isDisposed) return false;
      this.#socket = socket;
      this.#drop = onClose;
      await this.#login(socket, closed);
      // Both may have changed during the login.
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
    const isGone = (): boolean => this.#socket !== socket || this.#isDisposed;
    try {
      await this.#retry(() => login((method, argument) => this.#invoke(socket, method, argument, loginTimeout)), {
        until: (error) => !(error instanceof UserLoginFailure) || isGone(),
        onError: (error, attempt) => {
          if (!(error instanceof UserLoginFailure)) return;
          // A disabled account is refused every time: one log entry is enough.
          if (attempt === 0) log.exception('Login refused', error, tag);
          this.#change({ name: 'failed', failure: error });
        },
        wakeUp: closed,
      });
      log.info('Login success.', tag);
    } catch (error) {
      if (!(error instanceof UserLoginFailure && isGone())) throw error;
    }
  }

  async #invoke(socket: HubSocket, method: string, argument: unknown, timeout = answerTimeout): Promise<unknown> {
    this.#options.log.debug(`Action: ${method}`, this.#options.tag);
    try {
      const response = await withTimeout(
        timeout,
        () => socket.invoke(method, argument),
        () => new AnswerLostFailure(),
      );
      this.#lastMessageAt = Date.now();
      return response;
    } catch (error) {
      // The socket is gone, so the response may have been lost on the way.
      throw this.#socket === socket ? error : new AnswerLostFailure({ cause: error });
    }
  }

  async #settled(timeout: number, isUrgent: boolean): Promise<void> {
    const { name: present } = this.state.value;
    // An urgent call has just begun the next attempt.
    if (!inProgress.has(present) && !(isUrgent && present === 'disconnected')) return;
    const settled = this.state.pipe(
      skip(1),
      filter(({ name }) => !inProgress.has(name)),
      take(1),
    );
    await firstValueFrom(merge(settled, timer(timeout), this.#end), { defaultValue: undefined });
  }

  /** Linear backoff. `wakeUps` and `wakeUp` end a delay early, and the next delays are short again. */
  #retry(task: () => Promise<void>, { wakeUp = NEVER, ...options }: RetryPlan): Promise<void> {
    const ends = merge(this.#options.wakeUps, this.#end, wakeUp);
    const wait = (time: number): Promise<unknown> => this.#wait(jitter(time), wakeUp);
    const backoff = () => linear(delays.step, delays.longest);
    let next = backoff();
    const restarts = ends.subscribe(() => {
      next = backoff();
    });
    const restarting = { [Symbol.iterator]: () => ({ next: () => next.next() }) };
    return retry(task, { ...options, wait, delays: restarting }).finally(() => restarts.unsubscribe());
  }

  #wait(time: number, wakeUp: Observable<unknown> = NEVER): Promise<unknown> {
    return firstValueFrom(merge(timer(time), this.#options.wakeUps, this.#end, wakeUp), { defaultValue: undefined });
  }

  #change(state: LinkState): void {
    if (this.#isDisposed) return;
    this.#options.log.debug(() => `state: ${state.name}`, this.#options.tag);
    this.state.next(state);
  }
}
