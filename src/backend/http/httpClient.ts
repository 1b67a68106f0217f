import { withTimeout } from '../../core/async/withTimeout';
import { noAnswer } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { randomId } from '../../core/randomId';
import { addBearer } from './addBearer';
import { CallFailure, type Reply } from './callFailure';
import { isAnswerLost } from './callOutcome';
import { type Call, type Interceptor, pass, type Transport } from './chain';
import type { Connectivity } from './connectivity';
import type { Endpoints } from './endpoints';
import { HttpsException, NoDataToTransformException, RequestCanceledException, ResponseTransformException } from './failures';
import { addHeaders } from './headers';
import { logCalls, measureTime } from './logCalls';
import { mapErrors } from './mapErrors';
import { type ApiRequest, bodyOf } from './request';
import { RequestQueue } from './requestQueue';
import { retryCalls } from './retryCalls';
import type { TokenProvider } from './tokenProvider';
import { untilAnswered } from './untilAnswered';
import { watchConnectivity } from './watchConnectivity';

interface HttpClientParts {
  readonly endpoints: Endpoints;
  readonly connectivity: Pick<Connectivity, 'isOnline$' | 'check'>;
  /** Looked up on each call, because the provider itself uses this client. */
  readonly tokenProvider: () => TokenProvider;
  readonly language: () => string;
  readonly transport: Transport;
  readonly log: Logger;
}

type QueuedCall = Omit<Call, 'headers' | 'startedAt'>;

const tag = 'HttpClient';
const minute = 60_000;
/** So long the user waits for the outcome of a change. If they repeat it then, it keeps its id. */
const longestWait = 2 * minute;

/** Every call to the broker's HTTP interface goes through here. */
export class HttpClient {
  readonly #endpoints: Endpoints;
  readonly #transport: Transport;
  readonly #log: Logger;
  readonly #queue = new RequestQueue();
  readonly #interceptors: readonly Interceptor[];
  #session = 0;

  constructor({ endpoints, connectivity, tokenProvider, language, transport, log }: HttpClientParts) {
    this.#endpoints = endpoints;
    this.#transport = transport;
    this.#log = log;
    // Gets a new address: another domain may have replaced the one that did not answer.
    const resend = (call: Call): Promise<Reply> => this.#pass({ ...call, url: endpoints.address(call.request) });
    this.#interceptors = [
      measureTime(log),
      logCalls(log),
      addHeaders(language),
      watchConnectivity(connectivity, endpoints, log),
      addBearer(tokenProvider, resend, log),
      retryCalls(resend, log),
      mapErrors(log),
    ];
  }

  /** `read` converts the response. If it throws, the call fails. */
  send<T>(request: ApiRequest, read: (json: unknown) => T): Promise<T> {
    return this.#send(request, read, false);
  }

  /** Like `send`, but before the response is needed: the first equal call within a minute gets it at once. */
  readonly prefetch = <T>(request: ApiRequest, read: (json: unknown) => T): Promise<T> => this.#send(request, read, true);

  /** Drops running responses at sign-out, so that the next user gets none of them. */
  forgetUser(): void {
    this.#session++;
    this.#queue.forget();
  }

  async #send<T>(request: ApiRequest, read: (json: unknown) => T, isEarly: boolean): Promise<T> {
    const session = this.#session;
    // The user may have signed out while the call was running.
    const checkStill = (): void => {
      if (request.bearer === 'user' && session !== this.#session) throw new RequestCanceledException();
    };
    const { status, data } = await this.#share(request, isEarly).finally(checkStill);
    try {
      return read(data);
    } catch (cause) {
      const failure = new (data === undefined ? NoDataToTransformException : ResponseTransformException)({ status, cause });
      this.#log.exception(`${request.area} ${request.path}: the answer is not what was agreed`, failure, tag);
      throw failure;
    }
  }

  async #share(request: ApiRequest, isEarly: boolean): Promise<Reply> {
    const session = this.#session;
    await this.#endpoints.ready;
    const { area, method = 'GET', bearer, isBlocking = false, answer, requestId } = request;
    const url = this.#endpoints.address(request);
    const body = bodyOf(request);
    const call = { request, id: requestId ?? randomId(), url, method, body, session, isRenewed: false, resends: 0 };
    const key = body instanceof FormData ? undefined : JSON.stringify([method, url, body, bearer, isBlocking, answer, requestId]);
    const work = async (): Promise<Reply> => {
      if (requestId !== undefined) return this.#deliver(call);
      // The token request must not wait: all other calls wait for it.
      const bringsToken = area === 'auth' && bearer === 'none';
      if (this.#queue.isBlocked && !bringsToken) await this.#queue.unblocked();
      if (!isBlocking) return this.#pass(call);
      this.#log.info('Block http queue', tag);
      return this.#queue.block(() => this.#pass(call)).finally(() => this.#log.info('Unblock http queue', tag));
    };
    if (isEarly && key !== undefined) return this.#queue.prefetch(key, minute, work);
    const isRead = method === 'GET';
    const reply = this.#queue.run(key, isRead, work);
    return isRead || bearer !== 'user' ? reply : reply.finally(() => this.#queue.invalidate());
  }

  /** Sends an idempotent call until it is answered. It can be cancelled until the first attempt is sent, a harmless one at any time. */
  #deliver(call: QueuedCall): Promise<Reply> {
    const { signal, isResumed = false, isRepeatable = () => true, giveUpAfter = longestWait } = call.request;
    const isUpload = call.body instanceof FormData;
    const isHarmless = isUpload || call.request.giveUpAfter !== undefined;
    const startedAt = Date.now();
    // Timers stand still while the phone sleeps.
    const timeLeft = (): number => giveUpAfter - Math.abs(Date.now() - startedAt);
    let isSent = false;
    // Without any response, mostly the network is the cause.
    let loss: Error = new HttpsException({ message: noAnswer, cause: new CallFailure('timeout') });
    const whyLost = (): Error => loss;
    const sendFirst: Transport = async (attempt) => {
      if (!isSent) {
        if (signal?.aborted) throw new RequestCanceledException();
        isSent = true;
      }
      return this.#dispatch(attempt);
    };
    const cancelled = new Promise<never>((_, reject) => {
      const cancel = (): void => {
        if (!isSent || isHarmless) reject(new RequestCanceledException());
      };
      if (signal?.aborted) cancel();
      signal?.addEventListener('abort', cancel, { once: true });
    });
    const answered = untilAnswered({
      send: async (resends) => {
        if ((isResumed || resends > 0) && !isRepeatable()) throw loss;
        if (this.#queue.isBlocked) await this.#queue.unblocked();
        const url = this.#endpoints.address(call.request);
        return this.#pass({ ...call, resends, url, ...(!isUpload && { timeLeft }) }, sendFirst).catch((error: unknown) => {
          if (error instanceof Error && isAnswerLost(error)) loss = error;
          throw error;
        });
      },
      isInDoubt: isResumed,
      isTooLate: () => timeLeft() <= 0 || !isRepeatable(),
      whyLost,
      isOver: () => call.session !== this.#session || (isHarmless && signal?.aborted === true),
    });
    // Pictures may need longer on a slow network: an attempt that has begun ends by itself.
    return Promise.race([cancelled, isUpload ? answered : withTimeout(giveUpAfter, () => answered, whyLost)]);
  }

  #pass(call: QueuedCall, transport = this.#dispatch): Promise<Reply> {
    return pass({ ...call, headers: new Headers(), startedAt: performance.now() }, this.#interceptors, transport);
  }

  /** Checked again right before sending: the user may have changed while the call waited for its token. */
  readonly #dispatch: Transport = async (call) => {
    const { bearer, signal, requestId, isResumed = false } = call.request;
    if (bearer === 'user' && call.session !== this.#session) throw new RequestCanceledException();
    // The first attempt was refused because of its token, so nothing has changed yet, and the user has left in the meantime.
    const isFirst = call.isRenewed && call.resends === 0 && !isResumed;
    if (requestId !== undefined && isFirst && signal?.aborted) throw new RequestCanceledException();
    if (call.timeLeft && call.timeLeft() <= 0) throw new CallFailure('timeout');
    return this.#transport(call);
  };
}
