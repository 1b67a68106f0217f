import { BehaviorSubject, filter, skip } from 'rxjs';
import { dedupe } from '../../core/async/dedupe';
import type { Logger } from '../../core/log/logger';
import type { Ping } from './domains';

const tag = 'ConnectivityService';
const pauseBetweenChecks = 5_000;

/** Whether the broker can be reached. The browser's own word is a hint only: it knows the link, not the way. */
export class Connectivity {
  readonly isOnline = new BehaviorSubject(true);
  /** Each time that it is reached again after a while without. */
  readonly returns = this.isOnline.pipe(skip(1), filter(Boolean));
  readonly #ping: Ping;
  readonly #domains: readonly string[];
  readonly #log: Logger;
  #next: ReturnType<typeof setTimeout> | undefined;

  /** `domains`: where the broker answers; one of them is enough. */
  constructor(domains: readonly string[], ping: Ping, log: Logger) {
    this.#domains = domains;
    this.#ping = ping;
    this.#log = log;
  }

  /** Follows the device's link and its waking up. */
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
      if (!document.hidden && !this.isOnline.value) void this.check();
    });
    if (!navigator.onLine) this.#tell(false);
  }

  /** Callers during a check share it. */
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
    if (this.isOnline.value !== isOnline) this.isOnline.next(isOnline);
    // A broker that comes back sends no event.
    clearTimeout(this.#next);
    if (!isOnline) this.#next = setTimeout(() => !globalThis.document?.hidden && void this.check(), pauseBetweenChecks);
  }
}
