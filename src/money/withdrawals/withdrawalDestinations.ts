import type { HttpClient } from '../../backend/http/httpClient';
import { CachedQuery } from '../../backend/storage/cachedQuery';
import type { Logger } from '../../core/log/logger';
import { readableList } from '../../core/wire/json';
import type { UserService } from '../../session/model/userService';
import { needsApproval } from '../../verification/model/moneyRules';
import { readWithdrawalDestination, type WithdrawalDestination } from './withdrawalDestination';

interface Parts {
  readonly client: Pick<HttpClient, 'send'>;
  readonly users: Pick<UserService, 'user'>;
  readonly log: Logger;
}

/** Destinations for withdrawals. */
export class WithdrawalDestinations extends CachedQuery<readonly WithdrawalDestination[]> {
  constructor({ client, users, log }: Parts) {
    super({
      log,
      tag: 'WithdrawMethodsCarouselViewModel',
      event: 'LoadWithdrawMetodsCarouselEvent',
      fetch: async () => {
        // Only verified users have destinations.
        if (needsApproval(users.user.value)) return [];
        return client.send({ area: 'payments', path: 'withdrawal/destination-types', bearer: 'user' }, (json) =>
          readableList(json, readWithdrawalDestination, 'destinations'),
        );
      },
    });
  }
}
