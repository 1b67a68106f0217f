import { CustomState } from '../../core/customState';
import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { User } from '../model/user';
import type { PasswordChangeFlow } from './newPasswordHolder';
import type { ConfirmationCodeProvider, PasswordRequests } from './passwordRequests';

export type RequestCodeEvent =
  | { readonly type: 'InitChangePasswordEvent' }
  | { readonly type: 'SelectConfirmationMethodEvent'; readonly provider: ConfirmationCodeProvider }
  | { readonly type: 'ChangePhoneEvent'; readonly phone: string; readonly countryIso: string }
  | { readonly type: 'ChangeEmailEvent'; readonly email: string }
  | { readonly type: 'RequestVerificationCodeEvent'; readonly login: string; readonly phoneCountryId: number };

export interface ChangePasswordData {
  readonly flow: PasswordChangeFlow;
  readonly provider: ConfirmationCodeProvider;
  readonly phone: string;
  readonly countryIso: string;
  readonly email: string;
  readonly isBusy: boolean;
}

export type RequestCodeStart = Omit<ChangePasswordData, 'isBusy'>;

/** Asks for the code that a new password needs. */
export class RequestCodeHolder extends StateHolder<RequestCodeEvent, ChangePasswordData> {
  protected readonly name = 'ChangePasswordBloc';
  readonly #user: User | undefined;
  readonly #findCountry: () => Promise<string | undefined>;
  readonly #requests: Pick<PasswordRequests, 'requestChangeCode' | 'requestResetCode'>;
  readonly #navigation: Navigation;

  constructor(
    start: RequestCodeStart,
    user: User | undefined,
    findCountry: () => Promise<string | undefined>,
    requests: Pick<PasswordRequests, 'requestChangeCode' | 'requestResetCode'>,
    navigation: Navigation,
    log: Logger,
  ) {
    super(CustomState.initial({ data: { ...start, isBusy: false } }), log);
    this.#user = user;
    this.#findCountry = findCountry;
    this.#requests = requests;
    this.#navigation = navigation;
  }

  protected readonly handlers: Handlers<RequestCodeEvent> = {
    InitChangePasswordEvent: async () => {
      if (this.state.data?.countryIso) return;
      const countryIso = await this.#findCountry();
      if (countryIso && !this.state.data?.countryIso) this.changeData({ countryIso });
    },

    SelectConfirmationMethodEvent: ({ provider }) => this.changeData({ provider }),
    ChangePhoneEvent: ({ phone, countryIso }) => this.changeData({ phone, countryIso }),
    ChangeEmailEvent: ({ email }) => this.changeData({ email }),

    RequestVerificationCodeEvent: async ({ login, phoneCountryId }) => {
      const data = this.state.data;
      if (!data || data.isBusy) return;
      this.changeData({ isBusy: true });
      try {
        const isChange = data.flow === 'password-change';
        const countryId = isChange ? (this.#user?.countryId ?? 0) : phoneCountryId;
        await (isChange
          ? this.#requests.requestChangeCode(countryId)
          : this.#requests.requestResetCode({ provider: data.provider, value: login, countryId }));
        if (this.isDisposed) return;
        const location = routes.newPassword.location({
          passwordChangeFlow: data.flow,
          confirmationCodeProvider: data.provider,
          confirmationMethodValue: isChange ? undefined : login,
          phoneCountryId: countryId,
        });
        void this.#navigation.push(location);
      } finally {
        this.changeData({ isBusy: false });
      }
    },
  };
}
