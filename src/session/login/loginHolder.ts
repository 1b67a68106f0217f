import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { ContactValues } from '../contact/contactForm';
import { pushWithContact } from '../contact/handedContact';
import type { AuthService } from '../model/authService';
import type { LoginInputCache } from './loginInputCache';

type LoginEvent =
  | { readonly type: 'SubmitLoginEvent'; readonly provider: ContactValues['provider']; readonly login: string; readonly password: string }
  | { readonly type: 'ForgotPasswordLoginEvent'; readonly contact: ContactValues };

interface Services {
  readonly session: Pick<AuthService, 'signIn'>;
  readonly cache: LoginInputCache;
  readonly navigation: Pick<Navigation, 'push'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

export class LoginHolder extends StateHolder<LoginEvent, never, Services> {
  protected readonly name = 'LoginBloc';
  readonly #presence = new AbortController();

  override dispose(): void {
    this.#presence.abort();
    super.dispose();
  }

  protected readonly handlers: Handlers<LoginEvent> = {
    SubmitLoginEvent: async ({ provider, login, password }) => {
      const { session, analytics, cache } = this.services;
      await session.signIn(login, password, { signal: this.#presence.signal });
      analytics.logEvent('log_in_submitted', { login_type: provider });
      cache.clear();
    },

    ForgotPasswordLoginEvent: ({ contact: { provider, phone, countryIso, email } }) =>
      pushWithContact(this.services.navigation, routes.resetPassword.location({ confirmationCodeProvider: provider }), {
        phone,
        countryIso,
        email: email.trim(),
      }),
  };
}
