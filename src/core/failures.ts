import { randomId } from './randomId';

/** A text for the user: a message key with arguments, and the English text for unknown keys. */
export interface L10NMessage {
  readonly l10NKey: string;
  readonly defaultValue: string;
  /** Values of the placeholders, in order. */
  readonly args?: readonly string[];
  /** Value of the last placeholder, if it is a message itself. */
  readonly reason?: L10NMessage | undefined;
}

export const unknownError: L10NMessage = {
  l10NKey: 'unknown_error',
  defaultValue: 'Unexpected error\n\nReport has been sent to developers.\nPlease check your internet connection and try again.',
};

/** For calls without a response, mostly because of the network. */
export const noAnswer: L10NMessage = {
  l10NKey: 'check_connection_and_try_again',
  defaultValue: 'Please check your connection and try again',
};

/** For a broker that does not respond although the device has a network. */
export const serviceUnavailable: L10NMessage = {
  l10NKey: 'socket_not_authorised',
  defaultValue: 'Service currently unavailable. \nPlease try again later.',
};

export const noInternet: L10NMessage = { l10NKey: 'no_internet_connection_exception', defaultValue: 'No Internet Connection' };

interface FailureOptions {
  readonly message?: L10NMessage;
  /** Text for logs and error reports, if it differs from the user's. */
  readonly logged?: string;
  readonly cause?: unknown;
}

/**
 * Base of every failure that users see or that passes between layers. `name` is set explicitly because minification changes
 * class names. Names that support searches the log for end in `Exception` and never change; all others end in `Failure`, except
 * `SubmitCancelled`, which reports none.
 */
export class AppException extends Error {
  override readonly name: string = 'AppException';
  readonly id: string = randomId();
  readonly l10n: L10NMessage;
  /** Part of everyday use, for example a wrong password: not reported as an error. */
  readonly isExpected: boolean = false;
  /** The caller is gone, for example after a sign-out: no message is shown. */
  readonly isOver: boolean = false;
  /** The requested item does not exist. */
  readonly isMissing: boolean = false;
  /** The same attempt may succeed later: pages repeat it by themselves. */
  readonly isTransient: boolean = false;
  /** Tells what has become of an earlier request, also on the pages that the user has opened since. */
  readonly isOutcome: boolean = false;
  /** Errors of single fields, by field name. */
  readonly fields: ReadonlyMap<string, L10NMessage> = new Map();

  constructor({ message = unknownError, logged, cause }: FailureOptions = {}) {
    super(logged ?? (message.defaultValue || message.l10NKey), { cause });
    this.l10n = message;
  }
}

/** The same failure with another text, which stays in view when the broker can be reached again. */
export const withMessage = <Failure extends AppException>(failure: Failure, l10n: L10NMessage): Failure =>
  Object.create(failure, { l10n: { value: l10n }, isTransient: { value: false } });

/** A failure that has only a text. */
export class MessageFailure extends AppException {
  override readonly name = 'MessageFailure';
  constructor(text: string) {
    super({ message: { l10NKey: '', defaultValue: text } });
  }
}

/** The user can correct it: shown at the field. */
export class FieldFailure extends AppException {
  override readonly name: string = 'FieldFailure';
  override readonly isExpected = true;
  override readonly fields: ReadonlyMap<string, L10NMessage>;
  constructor(field: string, message: L10NMessage) {
    super({ message });
    this.fields = new Map([[field, message]]);
  }
}

/** Thrown by a submit that changed nothing: the form can be submitted again, and no message is shown. */
export class SubmitCancelled extends AppException {
  override readonly name = 'SubmitCancelled';
  override readonly isExpected = true;
}

export class UnknownFailure extends AppException {
  override readonly name = 'UnknownFailure';
  constructor(cause: unknown) {
    super({ cause });
  }
}

/** The original error, if it was only wrapped for its text. */
export const unwrapped = (error: unknown): unknown => (error instanceof UnknownFailure ? (error.cause ?? error) : error);

/** Converts any caught error into a failure with a text for the user. */
export function mapErrorToFailure(error: unknown): AppException {
  if (error instanceof AppException) return error;
  if (error instanceof Error) return new UnknownFailure(error);
  const text = error === undefined || error === null ? '' : String(error);
  return text.toLowerCase().includes('error') ? new UnknownFailure(error) : new MessageFailure(text);
}
