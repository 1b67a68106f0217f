export interface Reply {
  readonly status: number;
  readonly headers: Headers;
  readonly data: unknown;
  /** Length of the body in bytes. */
  readonly size: number;
}

const transient: ReadonlySet<number | undefined> = new Set([408, 419, 429, 499, 502, 503, 504]);

/** Whether the same call may succeed later. */
export const isTransient = (status: number | undefined): boolean => transient.has(status);

/** `foreign`: a web page in place of data, from a gateway or from the sign-in page of a public network. */
type CallFailureKind = 'status' | 'timeout' | 'network' | 'unreadable' | 'foreign';

/** What went wrong during transport. `mapErrors` turns it into a failure that screens can show. */
export class CallFailure extends Error {
  override readonly name = 'CallFailure';
  readonly kind: CallFailureKind;
  readonly reply: Reply | undefined;

  constructor(kind: CallFailureKind, { reply, cause }: { readonly reply?: Reply; readonly cause?: unknown } = {}) {
    super(reply ? `${kind} ${reply.status}` : kind, { cause });
    this.kind = kind;
    this.reply = reply;
  }

  /** The same call may succeed later. */
  get isTransient(): boolean {
    return this.kind === 'status' ? isTransient(this.reply?.status) : this.kind !== 'unreadable';
  }
}
