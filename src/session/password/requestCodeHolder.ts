import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { pushWithContact } from '../contact/handedContact';
import type { User } from '../model/user';
import type { ConfirmationCodeProvider, PasswordRequests } from './passwordRequests';
import { type PasswordChangeFlow, sentCode } from './sentCode';

type RequestCodeEvent = {
  readonly type: 'RequestVerificationCodeEvent';
  readonly provider: ConfirmationCodeProvider;
  readonly login: string;
  readonly phoneCountryId: number;
};

interface Services {
  readonly flow: PasswordChangeFlow;
  readonly user: User | undefined;
  readonly requests: Pick<PasswordRequests, 'requestChangeCode' | 'requestResetCode'>;
  readonly navigation: Pick<Navigation, 'push'>;
  readonly log: Logger;
}

/** Requests the code for a new password. */
export class RequestCodeHolder extends StateHolder<RequestCodeEvent, never, Services> {
  protected readonly name = 'ChangePasswordBloc';

  protected readonly handlers: Handlers<RequestCodeEvent> = {
    RequestVerificationCodeEvent: async ({ provider, login, phoneCountryId }) => {
      const { flow, user, requests, navigation } = this.services;
      const isChange = flow === 'password-change';
      const countryId = isChange ? (user?.countryId ?? 0) : phoneCountryId;
      await (isChange ? requests.requestChangeCode(countryId) : requests.requestResetCode({ provider, value: login, countryId }));
      if (this.isDisposed) return;
      sentCode.keep(flow, login);
      const location = routes.newPassword.location({
        passwordChangeFlow: flow,
        confirmationCodeProvider: provider,
        phoneCountryId: countryId,
      });
      pushWithContact(navigation, location, { [provider]: login });
    },
  };
}
