import type { Reply } from './callFailure';
import type { ApiRequest } from './request';

/** One pass through the interceptors. A retry is a new one. */
export interface Call {
  readonly request: ApiRequest;
  /** Its `Request-ID`. Resends keep it. */
  readonly id: string;
  readonly url: string;
  readonly method: string;
  readonly body: string | FormData | undefined;
  readonly headers: Headers;
  readonly startedAt: number;
  /** Session in which the call was made. A call of an earlier session must not get the token of the next user. */
  readonly session: number;
  /** Retried with a new token after the broker refused the old one. */
  readonly isRenewed: boolean;
  /** Number of retries so far. */
  readonly resends: number;
  /** Milliseconds for which the caller still waits: a change must not happen when nobody does any more. */
  readonly timeLeft?: () => number;
}

/** Can observe, answer, retry or reject a call. */
export interface Interceptor {
  /** A reply returned here skips the network. */
  onRequest?(call: Call): Reply | undefined | Promise<Reply | undefined>;
  onReply?(reply: Reply, call: Call): void;
  /** Returns a reply after all, or throws the failure for the next interceptor. */
  onFailure?(failure: unknown, call: Call): Reply | Promise<Reply>;
}

export type Transport = (call: Call) => Promise<Reply>;

/** Every hook runs in the order of the interceptors. */
export async function pass(call: Call, interceptors: readonly Interceptor[], transport: Transport): Promise<Reply> {
  let failure: unknown;
  try {
    for (const each of interceptors) {
      const answer = await each.onRequest?.(call);
      if (answer) return answer;
    }
    const reply = await transport(call);
    for (const each of interceptors) each.onReply?.(reply, call);
    return reply;
  } catch (error) {
    failure = error;
  }
  for (const each of interceptors) {
    if (!each.onFailure) continue;
    try {
      return await each.onFailure(failure, call);
    } catch (next) {
      failure = next;
    }
  }
  throw failure;
}
