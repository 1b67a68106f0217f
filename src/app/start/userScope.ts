import { fetchCode } from '../../core/async/fetchCode';
import { Sequencer } from '../../core/async/sequencer';
import type { Container } from '../../core/container';
import type { UserFeature } from '../../core/feature';
import type { Logger } from '../../core/log/logger';
import type { AuthService } from '../../session/model/authService';
import { configure } from './configure';

/** Services that live as long as a client is signed in and the app is open. Their code is loaded then, too. */
export class UserScope {
  readonly #container: Container;
  readonly #loadFeatures: () => Promise<readonly UserFeature[]>;
  readonly #log: Logger;
  #isPushed = false;
  #isFailed = false;
  #isOpen = false;
  readonly #queue = new Sequencer();
  #ready: Promise<void> = Promise.resolve();

  constructor(
    container: Container,
    session: Pick<AuthService, 'status'>,
    loadFeatures: () => Promise<readonly UserFeature[]>,
    log: Logger,
  ) {
    this.#container = container;
    this.#loadFeatures = loadFeatures;
    this.#log = log;
    session.status.subscribe((status) => {
      // While the code is typed there is time to fetch what comes after it.
      if (status === 'locked') loadFeatures().catch(() => undefined);
      this.#follow(status === 'authorized');
    });
  }

  /**
   * Resolves when a client's services are there. Those that could not be loaded are asked for again. Whoever has left does
   * not wait for the end of theirs.
   */
  get ready(): Promise<void> {
    if (!this.#isOpen) return Promise.resolve();
    if (this.#isFailed) this.#follow(true);
    return this.#ready;
  }

  #follow(isOpen: boolean): void {
    this.#isOpen = isOpen;
    this.#isFailed = false;
    this.#ready = this.#queue.run(() => (isOpen ? this.#push() : this.#pop()));
    // `ready` hands the failure on; without a caller it must not count as unhandled.
    this.#ready.catch(() => undefined);
  }

  async #push(): Promise<void> {
    if (this.#isPushed) return;
    const features = await fetchCode(this.#loadFeatures).catch((error: unknown) => {
      this.#isFailed = true;
      throw error;
    });
    this.#log.info('Reregister user scope dependencies', 'MainDIConfigurator');
    this.#isPushed = true;
    this.#container.pushScope();
    await configure(this.#container, 'user', features);
  }

  async #pop(): Promise<void> {
    this.#isFailed = false;
    if (!this.#isPushed) return;
    this.#isPushed = false;
    this.#log.info('Pop user DI scope', 'MainDIConfigurator');
    for (const error of await this.#container.popScope()) this.#log.exception('A service did not end well', error, 'UserScope');
  }
}
