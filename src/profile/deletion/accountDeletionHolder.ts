import type { Logger } from '../../core/logger';
import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { type Handlers, StateHolder } from '../../core/stateHolder';
import type { UserService } from '../../session/model/userService';

interface AccountDeletionEvent {
  readonly type: 'RequestDeletionEvent';
}

interface Services {
  readonly users: Pick<UserService, 'requestDeletion'>;
  readonly navigation: Pick<Navigation, 'replace'>;
  readonly log: Logger;
}

export class AccountDeletionHolder extends StateHolder<AccountDeletionEvent, never, Services> {
  protected readonly name = 'AccountDeletionBloc';

  protected readonly handlers: Handlers<AccountDeletionEvent> = {
    RequestDeletionEvent: async () => {
      await this.services.users.requestDeletion();
      if (!this.isDisposed) this.services.navigation.replace(routes.profileDeleted.location(), { isRequested: true });
    },
  };
}
