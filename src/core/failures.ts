import { randomId } from './randomId';

/** A text for the user: a message key with its arguments, and the English text where the key is unknown. */
export interface L10NMessage {
  readonly l10NKey: string;
  readonly defaultValue: string;
  /** Values of the placeholders, in their order. */
  readonly args?: readonly string[];
}

export const unknownError: L10NMessage = {
  l10NKey: 'unknown_error',
  defaultValue: 'Unexpected error\n\nReport has been sent to developers.\nPlease check your internet connection and try again.',
};

/** Nothing came back: most of the time it is the line. */
export const noAnswer: L10NMessage = {
  l10NKey: 'check_connection_and_try_again',
  defaultValue: 'Please check your connection and try again',
};

interface FailureOptions {
  readonly message?: L10NMessage;
  /** What logs and reports say of it, where the message is not for them. */
  readonly logged?: string;
  readonly cause?: unknown;
}

/** Every failure that a person sees or that passes between layers. `name` is set by hand: it must survive minification. */
export class AppException extends Error {
  override readonly name: string = 'AppException';
  readonly id: string = randomId();
  readonly l10n: L10NMessage;
  /** Happens to people every day and is nobody's fault: not reported. */
  readonly isExpected: boolean = false;
  /** Whoever asked has left meanwhile: nobody is told. */
  readonly isOver: boolean = false;
  /** What was asked for does not exist. */
  readonly isMissing: boolean = false;
  /** What is wrong with single fields of what was sent, by their names. */
  readonly fields: ReadonlyMap<string, L10NMessage> = new Map();

  constructor({ message = unknownError, logged, cause }: FailureOptions = {}) {
    super(logged ?? (message.defaultValue || message.l10NKey), { cause });
    this.l10n = message;
  }
}

/** A failure that has only a text. */
export class MessageFailure extends AppException {
  override readonly name = 'MessageFailure';
  constructor(text: string) {
    super({ message: { l10NKey: '', defaultValue: text } });
  }
}

/** A person can mend it: told at the field of the form that it is about. */
export class FieldFailure extends AppException {
  override readonly name: string = 'FieldFailure';
  override readonly isExpected = true;
  override readonly fields: ReadonlyMap<string, L10NMessage>;
  constructor(field: string, message: L10NMessage) {
    super({ message });
    this.fields = new Map([[field, message]]);
  }
}

/** Thrown by a submit that ended without changing anything: the form can be submitted again, and no message is shown. */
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

/** What a wrapper without words of its own was made for. */
export const unwrapped = (error: unknown): unknown => (error instanceof UnknownFailure ? (error.cause ?? error) : error);

/** Any caught error as a failure with a text for the user; failures stay as they are. */
export function mapErrorToFailure(error: unknown): AppException {
  if (error instanceof AppException) return error;
  if (error instanceof Error) return new UnknownFailure(error);
  const text = error === undefined || error === null ? '' : String(error);
  return text.toLowerCase().includes('error') ? new UnknownFailure(error) : new MessageFailure(text);
}
