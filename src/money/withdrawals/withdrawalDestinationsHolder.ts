import { distinctUntilChanged, map, skip } from 'rxjs';
import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { UserService } from '../../session/model/userService';
import { needsApproval } from '../../verification/model/moneyRules';
import type { WithdrawalDestination } from './withdrawalDestination';
import type { WithdrawalDestinations } from './withdrawalDestinations';

type WithdrawalDestinationsEvent = { readonly type: 'LoadWithdrawMetodsCarouselEvent' };

interface Services {
  readonly destinations: Pick<WithdrawalDestinations, 'known' | 'refresh'>;
  readonly users: Pick<UserService, 'user'>;
  readonly log: Logger;
}

/** Destinations for withdrawals. Reloaded when the user or their payment details are approved. */
export class WithdrawalDestinationsHolder extends StateHolder<WithdrawalDestinationsEvent, readonly WithdrawalDestination[], Services> {
  protected readonly name = 'WithdrawMethodsCarouselViewModel';

  constructor(services: Services) {
    const { destinations, users } = services;
    const known = destinations.known.value;
    super(services, known ? { data: known } : { isLoading: true }, { type: 'LoadWithdrawMetodsCarouselEvent' });
    const checked = users.user.pipe(
      map((user) => `${needsApproval(user)} ${user?.bankCardStatus}`),
      distinctUntilChanged(),
      skip(1),
    );
    this.follow(checked, () => ({ type: 'LoadWithdrawMetodsCarouselEvent' }));
  }

  protected readonly handlers: Handlers<WithdrawalDestinationsEvent> = {
    LoadWithdrawMetodsCarouselEvent: async () => {
      const { destinations, users } = this.services;
      // Only verified users have destinations.
      if (needsApproval(users.user.value)) {
        this.change({ isLoading: false, data: [] });
        return;
      }
      if (!this.state.data) this.change({ isLoading: true });
      await destinations.refresh();
      this.change({ isLoading: false, data: destinations.known.value });
    },
  };
}
