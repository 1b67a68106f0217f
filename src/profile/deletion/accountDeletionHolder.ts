import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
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
