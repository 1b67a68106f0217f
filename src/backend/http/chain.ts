import type { ApiRequest } from './request';

/** One pass of a call through the chain; a resend is a new one. */
export interface Call {
  readonly request: ApiRequest;
  readonly url: string;
  readonly method: string;
  readonly body: string | FormData | undefined;
  readonly headers: Headers;
  readonly startedAt: number;
  /** Number of the session in which it was asked for. */
  readonly session: number;
  /** Sent again after the broker refused the token. */
  readonly isRenewed: boolean;
  /** Resends already made. */
  readonly resends: number;
}

export interface Reply {
  readonly status: number;
  readonly headers: Headers;
  readonly data: unknown;
  /** Length of the body. */
  readonly size: number;
}

type CallFailureKind = 'status' | 'timeout' | 'network' | 'unreadable';

/** What went wrong on the way, before it is told as a failure of the app. */
export class CallFailure extends Error {
  override readonly name = 'CallFailure';
  readonly kind: CallFailureKind;
  readonly reply: Reply | undefined;

  constructor(kind: CallFailureKind, { reply, cause }: { readonly reply?: Reply; readonly cause?: unknown } = {}) {
    super(reply ? `${kind} ${reply.status}` : kind, { cause });
    this.kind = kind;
    this.reply = reply;
  }
}

/** Sees every call go out, and what comes of it. */
export interface Interceptor {
  /** May answer in place of the broker. */
  onRequest?(call: Call): Reply | undefined | Promise<Reply | undefined>;
  onReply?(reply: Reply, call: Call): void;
  /** Gives a reply after all, or throws the failure that the next one sees. */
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
