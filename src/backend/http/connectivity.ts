import { BehaviorSubject, filter, skip } from 'rxjs';
import { dedupe } from '../../core/async/dedupe';
import type { Logger } from '../../core/log/logger';
import type { Ping } from './domains';

const tag = 'ConnectivityService';
const pauseBetweenChecks = 5_000;

/** Whether the broker can be reached. `navigator.onLine` is only a hint: it knows the local link, not the way to the broker. */
export class Connectivity {
  readonly isOnline$ = new BehaviorSubject(true);
  /** Emits when the broker is reachable again. */
  readonly returns = this.isOnline$.pipe(skip(1), filter(Boolean));
  readonly #ping: Ping;
  readonly #domains: readonly string[];
  readonly #log: Logger;
  #next: ReturnType<typeof setTimeout> | undefined;

  /** `domains`: where the broker answers. One reachable domain is enough. */
  constructor(domains: readonly string[], ping: Ping, log: Logger) {
    this.#domains = domains;
    this.#ping = ping;
    this.#log = log;
  }

  /** Follows the browser's online and offline events, and checks again when the page becomes visible. */
  listen(): void {
    addEventListener('offline', () => {
      this.#log.info('Hardware connection is disabled', tag);
      this.#tell(false);
    });
    addEventListener('online', () => {
      this.#log.info('Hardware connection is enabled', tag);
      void this.check();
    });
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden && !this.isOnline$.value) void this.check();
    });
    if (!navigator.onLine) this.#tell(false);
  }

  /** Concurrent callers share one check. */
  readonly check = dedupe(() => this.#reach());

  async #reach(): Promise<boolean> {
    this.#log.debug('Check if network is reachable.', tag);
    const answers = this.#domains.map(async (domain) => {
      if ((await this.#ping(domain)) === undefined) throw new Error(`${domain} does not answer`);
    });
    const isReachable = await Promise.any(answers).then(
      () => true,
      () => false,
    );
    this.#tell(isReachable);
    return isReachable;
  }

  #tell(isOnline: boolean): void {
    if (isOnline) this.#log.debug('Network is reachable', tag);
    else this.#log.info('Network is unreachable', tag);
    if (this.isOnline$.value !== isOnline) this.isOnline$.next(isOnline);
    // No event tells when a broker is back after an outage, so it is polled.
    clearTimeout(this.#next);
    if (!isOnline) this.#next = setTimeout(() => !globalThis.document?.hidden && void this.check(), pauseBetweenChecks);
  }
}
