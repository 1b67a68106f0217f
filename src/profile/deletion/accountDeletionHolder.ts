import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { UserService } from '../../session/model/userService';

type AccountDeletionEvent =
  | { readonly type: 'ToggleAgreementEvent' }
  | { readonly type: 'AskForConfirmationEvent' }
  | { readonly type: 'CancelDeletionEvent' }
  | { readonly type: 'ConfirmDeletionEvent' };

interface AccountDeletionData {
  readonly isAgreed: boolean;
  /** The last question is on screen. */
  readonly isAsking: boolean;
  readonly isBusy: boolean;
}

interface Services {
  readonly users: Pick<UserService, 'requestDeletion'>;
  readonly navigation: Pick<Navigation, 'replace'>;
  readonly log: Logger;
}

export class AccountDeletionHolder extends StateHolder<AccountDeletionEvent, AccountDeletionData, Services> {
  protected readonly name = 'AccountDeletionBloc';

  constructor(services: Services) {
    super(services, { data: { isAgreed: false, isAsking: false, isBusy: false } });
  }

  protected readonly handlers: Handlers<AccountDeletionEvent> = {
    ToggleAgreementEvent: () => this.changeData({ isAgreed: !this.state.data?.isAgreed }),

    AskForConfirmationEvent: () => this.changeData({ isAsking: this.state.data?.isAgreed === true }),

    // What is under way cannot be taken back: the question stays until the broker has answered.
    CancelDeletionEvent: () => {
      if (!this.state.data?.isBusy) this.changeData({ isAsking: false });
    },

    ConfirmDeletionEvent: async () => {
      const { isAsking, isBusy } = this.state.data ?? {};
      if (!isAsking || isBusy) return;
      this.changeData({ isBusy: true });
      try {
        await this.services.users.requestDeletion();
      } finally {
        this.changeData({ isAsking: false, isBusy: false });
      }
      if (!this.isDisposed) this.services.navigation.replace(routes.profileDeleted.location(), { isRequested: true });
    },
  };
}
