import { BehaviorSubject } from 'rxjs';
import { delay } from '../../core/async/delay';
import { exponential, retry } from '../../core/async/retry';
import type { Logger } from '../../core/log/logger';
import type { SessionRequests } from './sessionRequests';

const firstDelay = 5_000;
/** Milliseconds. An unreachable broker must not prevent the sign-out. */
const unlinkLimit = 5_000;

/** Whether the broker sends the user's push messages to this device. */
export class DeviceLink {
  readonly isLinked$ = new BehaviorSubject(false);
  readonly #requests: Pick<SessionRequests, 'linkDevice' | 'unlinkDevice'>;
  readonly #log: Logger;

  constructor(requests: Pick<SessionRequests, 'linkDevice' | 'unlinkDevice'>, log: Logger) {
    this.#requests = requests;
    this.#log = log;
  }

  /** Retries with exponential backoff, because no push arrives without it. */
  async link(isStill: () => boolean): Promise<void> {
    try {
      await retry(() => this.#requests.linkDevice(), {
        delays: exponential(firstDelay),
        until: () => !isStill(),
        onError: (error) => this.#log.exception('Pushes are not linked', error, 'AuthService'),
      });
    } catch {
      // The session has ended.
      return;
    }
    if (isStill() && !this.isLinked$.value) this.isLinked$.next(true);
  }

  async unlink(): Promise<void> {
    await Promise.race([this.#requests.unlinkDevice(), delay(unlinkLimit)]);
  }
}
