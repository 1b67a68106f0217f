import { type Observable, Subject } from 'rxjs';
import { exclusively, preferExclusive } from '../../core/async/exclusively';

interface SignedOut {
  readonly type: 'signed-out';
  /** The session has ended without the user's request. */
  readonly isLost: boolean;
}

export type SessionMessage = { readonly type: 'signed-in'; readonly userId: string } | { readonly type: 'tokens' } | SignedOut;

/** What only one tab does at a time: refresh the tokens, and check an access code. */
type Lock = 'qrv-session' | 'qrv-access-code';

/** Milliseconds. Phones suspend tabs in the background, also those that hold a lock. */
const longestWait = 12_000;

function readMessage(data: unknown): SessionMessage | undefined {
  if (typeof data !== 'object' || data === null || !('type' in data)) return undefined;
  if (data.type === 'tokens') return { type: 'tokens' };
  if (data.type === 'signed-out') return { type: 'signed-out', isLost: 'isLost' in data && data.isLost === true };
  if (data.type === 'signed-in' && 'userId' in data && typeof data.userId === 'string') return { type: 'signed-in', userId: data.userId };
  return undefined;
}

/** Coordinates the tabs of a browser: which one refreshes the tokens, and whether a user is signed in. */
export class SessionTabs {
  readonly #channel = new BroadcastChannel('qrv-session');
  readonly #messages = new Subject<SessionMessage>();

  constructor() {
    this.#channel.onmessage = ({ data }) => {
      const message = readMessage(data);
      if (message) this.#messages.next(message);
    };
  }

  get messages(): Observable<SessionMessage> {
    return this.#messages;
  }

  post(message: SessionMessage): void {
    this.#channel.postMessage(message);
  }

  /** Runs while no other tab does, unless that one hangs. */
  exclusively<Result>(lock: Lock, run: () => Promise<Result>): Promise<Result> {
    return preferExclusive((work, timeout) => exclusively(lock, work, timeout), run, longestWait);
  }
}
