import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import type { Handlers } from '../../core/state/stateHolder';
import type { AuthService } from '../model/authService';
import { ResendHolder } from '../model/resendHolder';
import type { User } from '../model/user';
import { WrongVerificationCodeException } from './passwordFailures';
import type { ConfirmationCodeProvider, PasswordRequests } from './passwordRequests';
import { type PasswordChangeFlow, sentCode } from './sentCode';

interface NewPasswordParams {
  readonly flow: PasswordChangeFlow;
  readonly provider: ConfirmationCodeProvider;
  /** Contact that the code was sent to. */
  readonly value: string;
  readonly phoneCountryId: number;
  /** Timestamp of the code in milliseconds. */
  readonly sentAt?: number | undefined;
}

type NewPasswordEvent =
  | { readonly type: 'ResendCodeEvent' }
  | {
      readonly type: 'SubmitEvent';
      readonly verificationCode: string;
      readonly oldPassword: string;
      readonly newPassword: string;
      readonly passwordConfirm: string;
    };

interface Services {
  readonly params: NewPasswordParams;
  readonly user: User | undefined;
  readonly requests: Pick<PasswordRequests, 'requestChangeCode' | 'requestResetCode' | 'change' | 'reset'>;
  readonly session: Pick<AuthService, 'endBy' | 'signOut' | 'status'>;
  readonly navigation: Pick<Navigation, 'restart'>;
  readonly onDone: () => void;
  readonly log: Logger;
}

function targetsOf({ flow, provider, value }: NewPasswordParams, user: User | undefined): string[] {
  if (flow === 'password-reset') return value ? [provider === 'phone' ? `+${value}` : value] : [];
  const phone = user?.phone ? `+${user.phoneCode ?? ''} ${user.phone}` : undefined;
  return [user?.email, phone].filter((target): target is string => Boolean(target));
}

/** Sets a new password with the code that was sent. */
export class NewPasswordHolder extends ResendHolder<NewPasswordEvent, Services> {
  protected readonly name = 'NewPasswordBloc';

  constructor(services: Services) {
    super(services, services.params.sentAt);
  }

  get isCodeUsedUp(): boolean {
    return sentCode.isUsedUp(this.services.params.flow);
  }

  /** Contacts that the code was sent to. */
  get targets(): readonly string[] {
    return targetsOf(this.services.params, this.services.user);
  }

  protected readonly handlers: Handlers<NewPasswordEvent> = {
    ResendCodeEvent: () =>
      this.resend(async () => {
        const { params, requests } = this.services;
        const { flow, provider, value, phoneCountryId: countryId } = params;
        await (flow === 'password-change'
          ? requests.requestChangeCode(countryId)
          : requests.requestResetCode({ provider, value, countryId }));
        sentCode.keep(flow, value);
      }),

    SubmitEvent: async ({ verificationCode, oldPassword, newPassword, passwordConfirm }) => {
      const { params, requests, session, navigation, onDone } = this.services;
      const { flow, provider, value } = params;
      const password = { verificationCode, password: newPassword, confirmation: passwordConfirm };
      const change =
        flow === 'password-change'
          ? session.endBy(() => requests.change(password, oldPassword))
          : requests.reset(password, { provider, value });
      await change.catch((error: unknown) => {
        if (error instanceof WrongVerificationCodeException) sentCode.countWrong(flow);
        throw error;
      });
      // The broker has ended all sessions, also one that another tab has begun meanwhile.
      if (session.status.value !== 'signedOut') await session.signOut();
      onDone();
      if (flow === 'password-reset') navigation.restart(routes.login.location());
    },
  };
}
