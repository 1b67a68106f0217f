import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { AuthService } from '../../session/model/authService';
import type { PendingLink } from '../navigation/pendingLink';

interface PreloadEvent {
  readonly type: 'PreloadStarted';
}

interface Services {
  readonly preload: () => Promise<string>;
  readonly pendingLink: Pick<PendingLink, 'take'>;
  readonly navigation: Pick<Navigation, 'reset' | 'restart'>;
  readonly session: Pick<AuthService, 'isNewSession'>;
  readonly log: Logger;
}

/** Opens the page that was requested while the app was locked, or the first page. */
export class PreloadHolder extends StateHolder<PreloadEvent, never, Services> {
  protected readonly name = 'PreloadHolder';
  #isLoading = false;

  constructor(services: Services) {
    super(services, { isLoading: true });
  }

  protected readonly handlers: Handlers<PreloadEvent> = {
    PreloadStarted: async () => {
      const { preload, pendingLink, navigation, session } = this.services;
      if (this.#isLoading) return;
      this.#isLoading = true;
      this.change({ isLoading: true });
      const page = await preload().finally(() => {
        this.#isLoading = false;
      });
      if (this.isDisposed) return;
      const first = pendingLink.take() ?? page;
      if (session.isNewSession) navigation.restart(first);
      else navigation.reset(first);
    },
  };
}
