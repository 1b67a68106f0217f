import {
  type ExceptionType,
  type HttpsException,
  type HttpsFailureOptions,
  RequestRateLimitException,
  UnavailableForLegalReasonsException,
} from './failures';
import type { ServerFieldError } from './serverError';

/** Maps a refused call to a failure of the feature that made it. */
export interface Refusal {
  readonly status?: number;
  /** A field name or an error code in the response. */
  readonly entry?: string;
  /** The same, for the first error only. */
  readonly firstEntry?: string;
  readonly failure: (options: HttpsFailureOptions) => HttpsException;
}

/** With the broker's message, or with the given one. */
export const as =
  (Type: ExceptionType, l10NKey?: string, defaultValue = ''): Refusal['failure'] =>
  (options) =>
    new Type(l10NKey === undefined ? options : { ...options, message: { l10NKey, defaultValue } });

type Entry = readonly [field: string, error: ServerFieldError];

const entriesOf = ({ serverError }: HttpsFailureOptions): readonly Entry[] => [...(serverError?.errors ?? [])];
const matches = (entry: Entry | undefined, word: string): boolean => entry?.[0] === word || entry?.[1].code === word;

/** With the message of the first field error, its parameters filled in. */
export const asFirstError =
  (Type: ExceptionType): Refusal['failure'] =>
  (options) =>
    new Type({ ...options, message: entriesOf(options)[0]?.[1].message });

/** Possible for every call. */
const general: readonly Refusal[] = [
  {
    status: 400,
    entry: 'request_rate_limit',
    failure: as(
      RequestRateLimitException,
      'validation_error_request_rate_limit',
      'You have reached request rate limit. Please try again later.',
    ),
  },
  {
    status: 451,
    failure: as(
      UnavailableForLegalReasonsException,
      'unavailable_for_legal_reasons_exception',
      'Unavailable for legal reasons. Please contact Customer Support',
    ),
  },
];

function fits({ status, entry, firstEntry }: Refusal, options: HttpsFailureOptions): boolean {
  const entries = entriesOf(options);
  return (
    (status ?? options.status) === options.status &&
    (entry === undefined || entries.some((each) => matches(each, entry))) &&
    (firstEntry === undefined || matches(entries[0], firstEntry))
  );
}

/** The failure of the first matching refusal. */
export const refusalOf = (refusals: readonly Refusal[] = [], options: HttpsFailureOptions): HttpsException | undefined =>
  [...general, ...refusals].find((refusal) => fits(refusal, options))?.failure(options);
