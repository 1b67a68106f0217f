import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { beginAnew } from './model/beginAnew';
import type { Registration } from './model/registration';

interface NameEvent {
  readonly type: 'SubmitNameEvent';
}

interface Services {
  readonly registration: Pick<Registration, 'storeNames'>;
  readonly navigation: Pick<Navigation, 'push' | 'reset'>;
  readonly log: Logger;
}

export class NameHolder extends StateHolder<NameEvent, never, Services> {
  protected readonly name = 'EnterNameBloc';

  protected readonly handlers: Handlers<NameEvent> = {
    SubmitNameEvent: async () => {
      const { registration, navigation } = this.services;
      await registration.storeNames('pages').catch(beginAnew(navigation, () => this.isDisposed));
      if (!this.isDisposed) void navigation.push(routes.registrationPassword.location());
    },
  };
}
