import { CustomState } from '../../core/customState';
import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { AuthService } from '../model/authService';
import { UserNotFoundException, WrongPasswordException } from '../model/sessionFailures';
import type { LoginInputCache } from './loginInputCache';

type LoginProvider = 'phone' | 'email';

export type LoginEvent =
  | { readonly type: 'InitLoginEvent' }
  | { readonly type: 'ChangePhoneLoginEvent'; readonly phone: string; readonly countryIso: string }
  | { readonly type: 'SelectLoginMethodEvent'; readonly provider: LoginProvider }
  | { readonly type: 'ChangeEmailLoginEvent'; readonly email: string }
  | { readonly type: 'ChangePasswordLoginEvent' }
  | { readonly type: 'SubmitLoginEvent'; readonly login: string; readonly password: string }
  | { readonly type: 'ForgotPasswordLoginEvent' };

export interface LoginModel {
  readonly provider: LoginProvider;
  /** National number as typed. */
  readonly phone: string;
  /** Two letters; empty while no country is known. */
  readonly countryIso: string;
  readonly email: string;
  /** What the broker refused. */
  readonly errors: { readonly login: boolean; readonly password: boolean };
  readonly isBusy: boolean;
}

interface LoginParams {
  readonly provider: LoginProvider;
  readonly phone?: string | undefined;
  readonly email?: string | undefined;
  readonly countryIso?: string | undefined;
}

const none: LoginModel['errors'] = { login: false, password: false };

/** The sign-in form: what is typed, what was refused, and where to go without a password. */
export class LoginHolder extends StateHolder<LoginEvent, LoginModel> {
  protected readonly name = 'LoginBloc';
  readonly #session: Pick<AuthService, 'signIn'>;
  readonly #guessCountry: () => Promise<string | undefined>;
  readonly #cache: LoginInputCache;
  readonly #navigation: Navigation;
  readonly #analytics: Pick<Analytics, 'logEvent'>;

  constructor(
    { provider, phone, email, countryIso }: LoginParams,
    session: Pick<AuthService, 'signIn'>,
    guessCountry: () => Promise<string | undefined>,
    cache: LoginInputCache,
    navigation: Navigation,
    analytics: Pick<Analytics, 'logEvent'>,
    log: Logger,
  ) {
    const data: LoginModel = {
      provider,
      phone: phone ?? cache.phone ?? '',
      countryIso: countryIso ?? cache.countryIso ?? '',
      email: email ?? cache.email ?? '',
      errors: none,
      isBusy: false,
    };
    super(CustomState.initial({ data }), log);
    this.#session = session;
    this.#guessCountry = guessCountry;
    this.#cache = cache;
    this.#navigation = navigation;
    this.#analytics = analytics;
  }

  protected readonly handlers: Handlers<LoginEvent> = {
    InitLoginEvent: async () => {
      if (this.state.data?.countryIso) return;
      const countryIso = await this.#guessCountry();
      // Meanwhile somebody may have chosen.
      if (countryIso && !this.state.data?.countryIso) this.changeData({ countryIso });
    },

    ChangePhoneLoginEvent: ({ phone, countryIso }) => {
      Object.assign(this.#cache, { phone, countryIso });
      this.changeData({ phone, countryIso, errors: none });
    },

    SelectLoginMethodEvent: ({ provider }) => {
      if (provider !== this.state.data?.provider) this.changeData({ provider, errors: none });
    },

    ChangeEmailLoginEvent: ({ email }) => {
      this.#cache.email = email;
      this.changeData({ email, errors: none });
    },

    ChangePasswordLoginEvent: () => this.changeData({ errors: none }),

    SubmitLoginEvent: async ({ login, password }) => {
      const model = this.state.data;
      if (!model || model.isBusy) return;
      this.changeData({ isBusy: true, errors: none });
      try {
        await this.#session.signIn(login, password);
        this.#analytics.logEvent('log_in_submitted', { login_type: model.provider });
        this.#cache.clear();
      } catch (error) {
        if (error instanceof WrongPasswordException) this.#mark('Wrong password', error, { login: false, password: true });
        else if (error instanceof UserNotFoundException) this.#mark('User not found', error, { login: true, password: false });
        else throw error;
      } finally {
        this.changeData({ isBusy: false });
      }
    },

    ForgotPasswordLoginEvent: () => {
      const model = this.state.data;
      if (!model) return;
      const location = routes.resetPassword.location({
        confirmationCodeProvider: model.provider,
        initialCountryIso: model.countryIso || undefined,
        initialPhone: model.phone || undefined,
        initialEmail: model.email.trim() || undefined,
      });
      void this.#navigation.push(location);
    },
  };

  #mark(refusal: string, error: unknown, errors: LoginModel['errors']): void {
    this.log.exception(refusal, error, 'SubmitLoginEvent');
    this.changeData({ errors });
  }
}
