import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import { beginAnew } from './model/beginAnew';
import type { Registration } from './model/registration';

interface PasswordEvent {
  readonly type: 'SubmitPasswordEvent';
}

interface Services {
  readonly registration: Pick<Registration, 'complete'>;
  readonly navigation: Pick<Navigation, 'reset'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

/** Last step: creates the account and signs the user in. The session opens the next page. */
export class PasswordHolder extends StateHolder<PasswordEvent, never, Services> {
  protected readonly name = 'EnterPasswordBloc';

  protected readonly handlers: Handlers<PasswordEvent> = {
    SubmitPasswordEvent: async () => {
      const { registration, navigation, analytics } = this.services;
      analytics.logEvent('reg_2.0_step4_password_submitted');
      await registration.complete('pages').catch(beginAnew(navigation, () => this.isDisposed));
    },
  };
}
