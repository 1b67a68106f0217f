import { type Observable, Subject } from 'rxjs';

interface SignedOut {
  readonly type: 'signed-out';
  /** The broker ended the session, not the user. */
  readonly isLost: boolean;
}

export type SessionMessage = { readonly type: 'signed-in'; readonly userId: string } | { readonly type: 'tokens' } | SignedOut;

const name = 'qrv-session';

function readMessage(data: unknown): SessionMessage | undefined {
  if (typeof data !== 'object' || data === null || !('type' in data)) return undefined;
  if (data.type === 'tokens') return { type: 'tokens' };
  if (data.type === 'signed-out') return { type: 'signed-out', isLost: 'isLost' in data && data.isLost === true };
  if (data.type === 'signed-in' && 'userId' in data && typeof data.userId === 'string') return { type: 'signed-in', userId: data.userId };
  return undefined;
}

/** Coordinates the tabs of a browser: which one refreshes the tokens, and whether a user is signed in. */
export class SessionTabs {
  readonly #channel = new BroadcastChannel(name);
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

  tell(message: SessionMessage): void {
    this.#channel.postMessage(message);
  }

  /** Runs while no other tab does. Without HTTPS there are no locks, but also no stored tokens to share. */
  async exclusively<Result>(run: () => Promise<Result>): Promise<Result> {
    if (!('locks' in navigator)) return run();
    return navigator.locks.request(name, run) as Promise<Result>;
  }
}
