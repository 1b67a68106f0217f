import { AppException, type L10NMessage, serviceUnavailable } from '../../core/failures';
import { maskText } from '../../core/log/masking';
import { CallFailure, isTransient } from './callFailure';
import { outage } from './outage';
import type { ServerError } from './serverError';

/** What a failure keeps of its call: enough to find it in the broker's logs, without secrets. */
export interface CallTrace {
  readonly url: string;
  readonly requestId: string;
  readonly claims: Readonly<Record<string, unknown>>;
}

export interface HttpsFailureOptions {
  readonly status?: number | undefined;
  readonly serverError?: ServerError | undefined;
  /** Replaces the broker's own message. */
  readonly message?: L10NMessage | undefined;
  readonly cause?: unknown;
  readonly trace?: CallTrace | undefined;
}

/** The broker's message without a text key is technical and in English: only the error page shows it. */
const isTranslated = (message: L10NMessage | undefined): message is L10NMessage => Boolean(message?.l10NKey);

/** Sent by gateways whose server is down, mostly without a text for the user. */
const unavailable: ReadonlySet<number | undefined> = new Set([502, 503, 504]);

/** What identifies the failure in the broker's logs. The message is left out: it is meant for the user only. */
const codesOf = ({ status, message, errors, traceId, version }: ServerError) => ({
  status,
  message: message.l10NKey,
  errors: Object.fromEntries([...errors].map(([field, { code }]) => [field, code])),
  traceId,
  version,
});

/** A failed call to the broker. */
export class HttpsException extends AppException {
  override readonly name: string = 'HttpsException';
  readonly status: number | undefined;
  readonly serverError?: ServerError;
  readonly trace: CallTrace | undefined;
  /** The request was never sent, because fetching its token failed. `status` belongs to the token request. */
  isUnsent = false;
  override readonly isMissing: boolean;
  override readonly isTransient: boolean;
  override readonly fields: ReadonlyMap<string, L10NMessage>;

  constructor({ status, serverError, message, cause, trace }: HttpsFailureOptions = {}) {
    const shown = [message, serverError?.message].find(isTranslated) ?? (unavailable.has(status) ? serviceUnavailable : undefined);
    // The broker's message may contain amounts, which must not be logged.
    super({ cause, logged: shown?.l10NKey ?? `status ${status}`, ...(shown ? { message: shown } : {}) });
    this.status = status;
    this.isMissing = status === 404;
    this.isTransient = cause instanceof CallFailure ? cause.isTransient : isTransient(status);
    this.trace = trace;
    if (serverError) this.serverError = serverError;
    this.fields = new Map([...(serverError?.errors ?? [])].map(([field, error]) => [field, error.message]));
  }

  /** For logs and support only. */
  override toString(): string {
    const { trace, serverError } = this;
    return [
      `[${this.name}] Error ID: ${this.id}`,
      ...(this.cause === undefined ? [] : [`UnderlinedError: ${this.cause}`]),
      ...(trace ? [`URL: ${maskText(trace.url)}`, `Request-ID: ${trace.requestId}`, `token: ${JSON.stringify(trace.claims)}`] : []),
      ...(serverError ? [`ServerError: ${JSON.stringify(codesOf(serverError))}`] : []),
    ].join('\n');
  }
}

export type ExceptionType = new (options?: HttpsFailureOptions) => HttpsException;

/** Creates a type for a failure that code or logs have to tell apart. `logged` is what support searches the log for. */
export const namedException = (name: string, { isExpected = false, logged = '' } = {}): ExceptionType =>
  class extends HttpsException {
    override readonly name = name;
    override readonly isExpected = isExpected;

    override toString(): string {
      return [...(logged ? [logged] : []), super.toString()].join('\n');
    }
  };

const reported = 'Unexpected error. Report has been sent to developers.';

/** The broker cannot be reached. The text says whether the device is offline. */
export class NetworkUnavailableFailure extends HttpsException {
  override readonly name = 'NetworkUnavailableFailure';
  override readonly isExpected = true;
  override readonly isTransient = true;
  constructor(cause?: unknown) {
    super({ cause, message: outage() });
  }
}

/** The response has another format than agreed. */
export class ResponseTransformException extends HttpsException {
  override readonly name = 'ResponseTransformException';
  constructor({ message = { l10NKey: 'response_transform_exception', defaultValue: reported }, ...options }: HttpsFailureOptions) {
    super({ ...options, message });
  }
}

/** The response should contain data and is empty. */
export class NoDataToTransformException extends HttpsException {
  override readonly name = 'NoDataToTransformException';
  constructor(options: HttpsFailureOptions) {
    super({ ...options, message: { l10NKey: 'no_data_to_transform_exception', defaultValue: reported } });
  }
}

/** A call that needs a token has none. */
export class BearerFormatFailure extends HttpsException {
  override readonly name = 'BearerFormatFailure';
  constructor() {
    super({ message: { l10NKey: 'unxepected_bearer_format_exception', defaultValue: reported } });
  }
}

export class RequestCanceledException extends HttpsException {
  override readonly name = 'RequestCanceledException';
  override readonly isExpected = true;
  override readonly isOver = true;
  constructor() {
    super({ message: { l10NKey: 'request_canceled_exception', defaultValue: reported } });
  }
}

export const RequestRateLimitException = namedException('RequestRateLimitException');
export const UnavailableForLegalReasonsException = namedException('UnavailableForLegalReasonsException');

/** The session is over: the user has to sign in again. */
export const RefreshTokenException = namedException('RefreshTokenException', { isExpected: true });
