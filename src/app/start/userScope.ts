import { fetchCode } from '../../core/async/fetchCode';
import { Sequencer } from '../../core/async/sequencer';
import type { Container } from '../../core/container';
import type { UserFeature } from '../../core/feature';
import type { Logger } from '../../core/log/logger';
import { SignOutHooks } from '../../core/signOutHooks';
import type { AuthService } from '../../session/model/authService';
import { configure } from './configure';
import { runHook } from './runHook';

/** Services that live from sign-in to sign-out. */
export class UserScope {
  readonly #container: Container;
  readonly #loadFeatures: () => Promise<readonly UserFeature[]>;
  readonly #log: Logger;
  /** Of the signed-in user. */
  #features: readonly UserFeature[] = [];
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
      // Prefetches their code while the user types the access code.
      if (status === 'locked') loadFeatures().catch(() => undefined);
      this.#follow(status === 'authorized');
    });
  }

  /**
   * Resolves when the user's services are ready. If their code could not be loaded, it is retried. After a sign-out there is
   * nothing to wait for.
   */
  get ready(): Promise<void> {
    if (!this.#isOpen) return Promise.resolve();
    if (this.#isFailed) this.#follow(true);
    return this.#ready;
  }

  /** Refreshes what has been loaded. */
  resume(): void {
    runHook(this.#container, this.#features, 'whenResumed');
  }

  #follow(isOpen: boolean): void {
    this.#isOpen = isOpen;
    this.#isFailed = false;
    this.#ready = this.#queue.run(() => (isOpen ? this.#push() : this.#pop()));
    // `ready` reports the failure; without a caller it must not count as unhandled.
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
    runHook(this.#container, features, 'whenStarted');
    this.#features = features;
  }

  async #pop(): Promise<void> {
    this.#isFailed = false;
    if (!this.#isPushed) return;
    this.#isPushed = false;
    const hooks = new SignOutHooks();
    for (const hook of this.#features.flatMap(({ whenSignedOut = [] }) => whenSignedOut)) hooks.add(() => hook(this.#container));
    this.#features = [];
    await hooks.run((error) => this.#log.exception('Got an error during onSignedOut call', error, 'UserScope'));
    this.#log.info('Pop user DI scope', 'MainDIConfigurator');
    for (const error of await this.#container.popScope()) this.#log.exception('A service did not end well', error, 'UserScope');
  }
}
