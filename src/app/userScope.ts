import type { Container } from '../core/container';
import type { Feature } from '../core/feature';
import type { Logger } from '../core/logger';
import type { AuthService } from '../session/model/authService';
import { configure } from './configure';

/** Services that live as long as a client is signed in and the app is open. Their code is loaded then, too. */
export class UserScope {
  readonly #container: Container;
  readonly #loadFeatures: () => Promise<readonly Feature[]>;
  readonly #log: Logger;
  #isPushed = false;
  #change: Promise<void> = Promise.resolve();

  constructor(container: Container, session: Pick<AuthService, 'status'>, loadFeatures: () => Promise<readonly Feature[]>, log: Logger) {
    this.#container = container;
    this.#loadFeatures = loadFeatures;
    this.#log = log;
    session.status.subscribe((status) => {
      // While the code is typed there is time to fetch what comes after it.
      if (status === 'locked') loadFeatures().catch(() => undefined);
      this.#change = this.#change.then(() => (status === 'authorized' ? this.#push() : this.#pop()));
    });
  }

  /** Resolves when the services fit the session's present state. */
  get settled(): Promise<void> {
    return this.#change;
  }

  async #push(): Promise<void> {
    if (this.#isPushed) return;
    this.#isPushed = true;
    try {
      const features = await this.#loadFeatures();
      this.#log.info('Reregister user scope dependencies', 'MainDIConfigurator');
      this.#container.pushScope();
      await configure(this.#container, 'user', features);
    } catch (error) {
      this.#isPushed = false;
      this.#log.critical('The services of the signed-in area cannot be loaded', error, 'UserScope');
    }
  }

  async #pop(): Promise<void> {
    if (!this.#isPushed) return;
    this.#isPushed = false;
    this.#log.info('Pop user DI scope', 'MainDIConfigurator');
    for (const error of await this.#container.popScope()) this.#log.exception('A service did not end well', error, 'UserScope');
  }
}
