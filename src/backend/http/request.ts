import { jsonEncode } from '../../core/wire/json';
import type { Refusal } from './refusals';

export type ApiArea =
  | 'news'
  | 'settings'
  | 'notifications'
  | 'auth'
  | 'personal'
  | 'trading-accounts'
  | 'reference-books'
  | 'leads'
  | 'payments'
  | 'symbols'
  | 'sumsub'
  | 'static-content'
  | 'data'
  | 'navigation'
  | 'geolocation'
  | 'trading';

type HttpMethod = 'GET' | 'HEAD' | 'POST' | 'PUT' | 'DELETE' | 'PATCH';

type QueryValue = string | number | boolean | null | undefined;

/** One call to the broker. */
export interface ApiRequest {
  readonly area: ApiArea;
  /** Only for areas that each trading server has for itself: `symbols` and `trading`. */
  readonly serverId?: string;
  /** Path below the area, without a leading slash. Ids in it need `encodeURIComponent`. */
  readonly path: string;
  /** Only if the endpoint's version differs from that of its area; `''` for none. */
  readonly version?: string;
  readonly method?: HttpMethod;
  /** Entries without a value are left out. */
  readonly query?: Readonly<Record<string, QueryValue>>;
  /** A record, sent as JSON without its empty entries, or a form with files. */
  readonly body?: unknown;
  /** Which token is sent: none, any valid one, or the signed-in user's. */
  readonly bearer: 'none' | 'device' | 'user';
  /** Blocks all other calls while this one is running. */
  readonly isBlocking?: boolean;
  /**
   * How often to retry after timeouts and server errors. Only for idempotent calls: those of a user are, because retries keep their
   * `Request-ID`. Reads are retried once by default.
   */
  readonly retries?: number;
  /** The start of the app waits for it, but only for some seconds: it is retried at once, even if the broker is busy. */
  readonly isUrgent?: boolean;
  /**
   * Makes a change idempotent: the broker executes each id once. The call is retried with this `Request-ID` until the broker
   * responds or the user has waited for two minutes. Other calls get a new id each.
   */
  readonly requestId?: string;
  /** For a call with a `requestId` that may have been sent before, such as ahead of a reload: its outcome is open from the start. */
  readonly isResumed?: boolean;
  /** For a call with a `requestId`: false if the broker may execute an id twice, so that the call is sent only once. */
  readonly isRepeatable?: () => boolean;
  /**
   * For a call with a `requestId`: milliseconds after which it fails, and is not sent any more. It may have been executed, so the caller
   * keeps the id, unless the call changes nothing of value.
   */
  readonly giveUpAfter?: number;
  /** Cancels a call with a `requestId` that has not been sent yet; uploads, and calls with `giveUpAfter`, at any time. */
  readonly signal?: AbortSignal | undefined;
  /** Only for uploads, which are calls with a form: receives the share that has been sent, from 0 to 1. */
  readonly onProgress?: (sent: number) => void;
  /** Timeout in milliseconds, for calls that keep the user waiting. */
  readonly timeLimit?: number;
  /** Failures of this call; the first match wins. Those that every call can have are handled already. */
  readonly refusals?: readonly Refusal[];
  /** Format of the response; JSON by default. */
  readonly answer?: 'json' | 'file';
}

const reads: readonly HttpMethod[] = ['GET', 'HEAD'];

export const retriesOf = ({ method = 'GET', answer, retries }: ApiRequest): number =>
  retries ?? (reads.includes(method) && answer !== 'file' ? 1 : 0);

export function bodyOf({ body }: ApiRequest): string | FormData | undefined {
  if (body === undefined || body instanceof FormData) return body;
  if (typeof body !== 'object' || body === null || Array.isArray(body)) return jsonEncode(body);
  return jsonEncode(Object.fromEntries(Object.entries(body).filter(([, value]) => value !== null)));
}
