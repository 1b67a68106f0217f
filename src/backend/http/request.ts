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

/** One call to the broker, as a feature describes it. */
export interface ApiRequest {
  readonly area: ApiArea;
  /** For the areas that every trading server has of its own: `symbols` and `trading`. */
  readonly serverId?: string;
  /** Below the area, without a leading slash; ids in it go through `encodeURIComponent`. */
  readonly path: string;
  /** Where the endpoint has another version than its area; `''` for none. */
  readonly version?: string;
  readonly method?: HttpMethod;
  /** Entries without a value are left out. */
  readonly query?: Readonly<Record<string, QueryValue>>;
  /** A record, sent as JSON without its empty entries, or a form with files. */
  readonly body?: unknown;
  /** Whose token goes along: nobody's, any valid one, or the signed-in user's. */
  readonly bearer: 'none' | 'device' | 'user';
  /** Holds back all other calls while it is under way. */
  readonly isBlocking?: boolean;
  /** How often the call may be sent again after time-outs and overload. Never for anything that must happen once. */
  readonly retries?: number;
  /** In milliseconds, where somebody waits for the answer before a closed door. */
  readonly timeLimit?: number;
  /** Passes by what is kept of an earlier answer. */
  readonly refresh?: boolean;
  /** What its refusals mean; the first that fits decides. Those that any call may meet are known without. */
  readonly refusals?: readonly Refusal[];
  /** What the answer is; JSON when missing. */
  readonly answer?: 'json' | 'file';
}

export function bodyOf({ body }: ApiRequest): string | FormData | undefined {
  if (body === undefined || body instanceof FormData) return body;
  if (typeof body !== 'object' || body === null || Array.isArray(body)) return jsonEncode(body);
  return jsonEncode(Object.fromEntries(Object.entries(body).filter(([, value]) => value !== null)));
}
