import type { AuthService } from '../session/model/authService';
import type { Container } from '../core/container';
import type { Logger } from '../core/logging/logger';
import { configure, type FeatureModule } from './modules';

/** Services that live as long as a client is signed in and the app is open. Their code is loaded then, too. */
export class UserScope {
  readonly #container: Container;
  readonly #loadModules: () => Promise<readonly FeatureModule[]>;
  readonly #log: Logger;
  #isPushed = false;
  #change: Promise<void> = Promise.resolve();

  constructor(
    container: Container,
    session: Pick<AuthService, 'status'>,
    loadModules: () => Promise<readonly FeatureModule[]>,
    log: Logger,
  ) {
    this.#container = container;
    this.#loadModules = loadModules;
    this.#log = log;
    session.status.subscribe((status) => {
      // While the code is typed there is time to fetch what comes after it.
      if (status === 'locked') loadModules().catch(() => undefined);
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
      const modules = await this.#loadModules();
      this.#log.info('Reregister user scope dependencies', 'MainDIConfigurator');
      this.#container.pushScope();
      await configure(this.#container, 'user', modules);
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
