import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { AuthService } from '../model/authService';
import { ResendCountdown } from '../model/resendCountdown';
import type { User } from '../model/user';
import type { ConfirmationCodeProvider, PasswordRequests } from './passwordRequests';

export type PasswordChangeFlow = 'password-reset' | 'password-change';

interface NewPasswordParams {
  readonly flow: PasswordChangeFlow;
  readonly provider: ConfirmationCodeProvider;
  /** Where the code of a reset went. */
  readonly value: string;
  readonly phoneCountryId: number;
}

type NewPasswordEvent =
  | { readonly type: 'ResendCodeEvent' }
  | { readonly type: 'ResendCountdownTickEvent'; readonly remaining: number }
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
  /** Milliseconds until the code may be asked for again. */
  readonly remaining: number;
  /** The last code was sent from this page. */
  readonly isResent: boolean;
  readonly isResending: boolean;
}

interface Services {
  readonly params: NewPasswordParams;
  readonly user: User | undefined;
  readonly requests: Pick<PasswordRequests, 'requestChangeCode' | 'requestResetCode' | 'change' | 'reset'>;
  readonly session: Pick<AuthService, 'signOut' | 'status'>;
  readonly navigation: Pick<Navigation, 'go'>;
  readonly onDone: () => void;
  readonly log: Logger;
}

function targetsOf({ flow, provider, value }: NewPasswordParams, user: User | undefined): string[] {
  if (flow === 'password-reset') return value ? [provider === 'phone' ? `+${value}` : value] : [];
  const phone = user?.phone ? `+${user.phoneCode ?? ''} ${user.phone}` : undefined;
  return [user?.email, phone].filter((target): target is string => Boolean(target));
}

/** The code that was sent, and the new password. */
export class NewPasswordHolder extends StateHolder<NewPasswordEvent, NewPasswordData, Services> {
  protected readonly name = 'NewPasswordBloc';
  readonly #countdown = new ResendCountdown((remaining) => void this.add({ type: 'ResendCountdownTickEvent', remaining }));

  constructor(services: Services) {
    const { params, user } = services;
    super(services, {
      data: { flow: params.flow, targets: targetsOf(params, user), remaining: 0, isResent: false, isResending: false },
    });
    this.#countdown.start();
  }

  override dispose(): void {
    this.#countdown.stop();
    super.dispose();
  }

  protected readonly handlers: Handlers<NewPasswordEvent> = {
    ResendCountdownTickEvent: ({ remaining }) => this.changeData({ remaining }),

    ResendCodeEvent: async () => {
      if (this.state.data?.isResending) return;
      this.changeData({ isResending: true });
      try {
        const { params, requests } = this.services;
        const { flow, provider, value, phoneCountryId: countryId } = params;
        await (flow === 'password-change'
          ? requests.requestChangeCode(countryId)
          : requests.requestResetCode({ provider, value, countryId }));
        if (this.isDisposed) return;
        this.#countdown.start();
        this.changeData({ isResent: true });
      } finally {
        this.changeData({ isResending: false });
      }
    },

    SubmitEvent: async ({ verificationCode, oldPassword, newPassword, passwordConfirm }) => {
      const { params, requests, session, navigation, onDone } = this.services;
      const { flow, provider, value } = params;
      const password = { verificationCode: verificationCode.trim(), password: newPassword, confirmation: passwordConfirm };
      await (flow === 'password-change' ? requests.change(password, oldPassword) : requests.reset(password, { provider, value }));
      onDone();
      // The broker has ended all sessions, also one that only waits here for its access code.
      if (session.status.value !== 'signedOut') await session.signOut();
      if (flow === 'password-reset') navigation.go(routes.login.location());
    },
  };
}
