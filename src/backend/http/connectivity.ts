import { BehaviorSubject } from 'rxjs';
import { dedupe } from '../../core/async/dedupe';
import { jitter } from '../../core/async/jitter';
import { linear } from '../../core/async/retry';
import { brokerReturns } from '../../core/async/wakeUps';
import type { L10NMessage } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { outage } from './outage';

const tag = 'ConnectivityService';
/** Milliseconds between two checks during an outage. */
const pauses = { step: 5_000, longest: 20_000 };

/** Whether the broker can be reached. `navigator.onLine` is only a hint: it knows the local link, not the way to the broker. */
export class Connectivity {
  readonly isOnline$ = new BehaviorSubject(true);
  /** While the broker cannot be reached: the reason, for the user. */
  readonly outage = new BehaviorSubject<L10NMessage | undefined>(undefined);
  readonly #hosts: () => readonly string[];
  readonly #canReach: (host: string) => Promise<boolean>;
  readonly #log: Logger;
  #next: ReturnType<typeof setTimeout> | undefined;
  #pauses = linear(pauses.step, pauses.longest);

  /** `hosts`: where the broker may answer. One reachable host is enough. */
  constructor(hosts: () => readonly string[], canReach: (host: string) => Promise<boolean>, log: Logger) {
    this.#hosts = hosts;
    this.#canReach = canReach;
    this.#log = log;
  }

  /** Follows the browser's online and offline events, and checks again when the page becomes visible. */
  listen(): void {
    addEventListener('offline', () => {
      this.#log.info('Hardware connection is disabled', tag);
      this.#setOnline(false);
    });
    addEventListener('online', () => {
      this.#log.info('Hardware connection is enabled', tag);
      void this.check();
    });
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden && !this.isOnline$.value) void this.check();
    });
    if (!navigator.onLine) this.#setOnline(false);
  }

  /** Concurrent callers share one check. */
  readonly check = dedupe(() => this.#reach());

  async #reach(): Promise<boolean> {
    this.#log.debug('Check if network is reachable.', tag);
    const answers = this.#hosts().map(async (host) => {
      if (!(await this.#canReach(host))) throw new Error(`${host} does not answer`);
    });
    const isReachable = await Promise.any(answers).then(
      () => true,
      () => false,
    );
    this.#setOnline(isReachable);
    return isReachable;
  }

  #setOnline(isOnline: boolean): void {
    if (isOnline) this.#log.debug('Network is reachable', tag);
    else this.#log.info('Network is unreachable', tag);
    this.outage.next(isOnline ? undefined : outage());
    if (this.isOnline$.value !== isOnline) {
      this.isOnline$.next(isOnline);
      if (isOnline) brokerReturns.next();
    }
    // No event tells when a broker is back after an outage, so it is polled.
    clearTimeout(this.#next);
    if (isOnline) this.#pauses = linear(pauses.step, pauses.longest);
    else this.#next = setTimeout(() => !globalThis.document?.hidden && void this.check(), jitter(this.#pauses.next().value));
  }
}
