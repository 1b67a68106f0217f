import { CustomState } from '../../core/customState';
import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { AuthService } from '../model/authService';
import type { User } from '../model/user';
import { IncorrectPasswordException, WrongVerificationCodeException } from './passwordFailures';
import type { ConfirmationCodeProvider, PasswordRequests } from './passwordRequests';

export type PasswordChangeFlow = 'password-reset' | 'password-change';

interface NewPasswordParams {
  readonly flow: PasswordChangeFlow;
  readonly provider: ConfirmationCodeProvider;
  /** Where the code of a reset went. */
  readonly value: string;
  readonly phoneCountryId: number;
}

export type NewPasswordEvent =
  | { readonly type: 'OnVerificationCodeFieldChangeEvent' }
  | { readonly type: 'OnOldPasswordFieldChangeEvent' }
  | { readonly type: 'ResendCodeEvent' }
  | { readonly type: 'ResendCountdownTickEvent' }
  | {
      readonly type: 'SubmitEvent';
      readonly verificationCode: string;
      readonly oldPassword: string;
      readonly newPassword: string;
      readonly passwordConfirm: string;
    };

export interface NewPasswordData {
  readonly flow: PasswordChangeFlow;
  /** Contacts that the code went to. */
  readonly targets: readonly string[];
  readonly verificationCodeError: boolean;
  readonly oldPasswordError: boolean;
  /** Milliseconds until the code may be asked for again. */
  readonly remaining: number;
  /** The last code was sent from this page. */
  readonly isResent: boolean;
  readonly isBusy: boolean;
}

const wait = 60_000;

function targetsOf({ flow, provider, value }: NewPasswordParams, user: User | undefined): string[] {
  if (flow === 'password-reset') return value ? [provider === 'phone' ? `+${value}` : value] : [];
  const phone = user?.phone ? `+${user.phoneCode ?? ''} ${user.phone}` : undefined;
  return [user?.email, phone].filter((target): target is string => Boolean(target));
}

/** The code that was sent, and the new password. */
export class NewPasswordHolder extends StateHolder<NewPasswordEvent, NewPasswordData> {
  protected readonly name = 'NewPasswordBloc';
  readonly #params: NewPasswordParams;
  readonly #requests: Pick<PasswordRequests, 'requestChangeCode' | 'requestResetCode' | 'change' | 'reset'>;
  readonly #session: Pick<AuthService, 'signOut' | 'status'>;
  readonly #navigation: Navigation;
  readonly #onDone: () => void;
  readonly #timer = setInterval(() => void this.add({ type: 'ResendCountdownTickEvent' }), 1000);
  /** Hidden pages tick late or not at all: what counts is the clock. */
  #resendAt = Date.now() + wait;

  constructor(
    params: NewPasswordParams,
    user: User | undefined,
    requests: Pick<PasswordRequests, 'requestChangeCode' | 'requestResetCode' | 'change' | 'reset'>,
    session: Pick<AuthService, 'signOut' | 'status'>,
    navigation: Navigation,
    onDone: () => void,
    log: Logger,
  ) {
    const data: NewPasswordData = {
      flow: params.flow,
      targets: targetsOf(params, user),
      verificationCodeError: false,
      oldPasswordError: false,
      remaining: wait,
      isResent: false,
      isBusy: false,
    };
    super(CustomState.initial({ data }), log);
    this.#params = params;
    this.#requests = requests;
    this.#session = session;
    this.#navigation = navigation;
    this.#onDone = onDone;
  }

  override dispose(): void {
    clearInterval(this.#timer);
    super.dispose();
  }

  protected readonly handlers: Handlers<NewPasswordEvent> = {
    OnVerificationCodeFieldChangeEvent: () => this.changeData({ verificationCodeError: false }),

    OnOldPasswordFieldChangeEvent: () => this.changeData({ oldPasswordError: false }),

    ResendCountdownTickEvent: () => this.changeData({ remaining: Math.max(0, Math.round((this.#resendAt - Date.now()) / 1000) * 1000) }),

    ResendCodeEvent: () =>
      this.#busily(async () => {
        const { flow, provider, value, phoneCountryId: countryId } = this.#params;
        await (flow === 'password-change'
          ? this.#requests.requestChangeCode(countryId)
          : this.#requests.requestResetCode({ provider, value, countryId }));
        this.#resendAt = Date.now() + wait;
        this.changeData({ remaining: wait, isResent: true });
      }),

    SubmitEvent: ({ verificationCode, oldPassword, newPassword, passwordConfirm }) =>
      this.#busily(async () => {
        const { flow, provider, value } = this.#params;
        const password = { verificationCode: verificationCode.trim(), password: newPassword, confirmation: passwordConfirm };
        this.changeData({ verificationCodeError: false, oldPasswordError: false });
        try {
          await (flow === 'password-change'
            ? this.#requests.change(password, oldPassword)
            : this.#requests.reset(password, { provider, value }));
        } catch (error) {
          if (error instanceof WrongVerificationCodeException) return this.changeData({ verificationCodeError: true });
          if (error instanceof IncorrectPasswordException) return this.changeData({ oldPasswordError: true });
          throw error;
        }
        this.#onDone();
        // The broker has ended all sessions, also one that only waits here for its access code.
        if (this.#session.status.value !== 'signedOut') await this.#session.signOut();
        if (flow === 'password-reset') this.#navigation.go(routes.login.location());
      }),
  };

  async #busily(run: () => Promise<void>): Promise<void> {
    if (this.state.data?.isBusy) return;
    this.changeData({ isBusy: true });
    try {
      await run();
    } finally {
      this.changeData({ isBusy: false });
    }
  }
}
