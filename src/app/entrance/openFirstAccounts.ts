import type { TradingAccount } from '../../accounts/model/account';
import { openDefaultAccounts } from '../../accounts/model/openDefaultAccounts';
import { HttpClient } from '../../backend/http/httpClient';
import { NamedStores } from '../../backend/storage/namedStores';
import { dedupe } from '../../core/async/dedupe';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { Analytics } from '../../platform/analytics/analytics';
import type { User } from '../../session/model/user';

/**
 * Opens the accounts that a new user starts with. Resolves with whether the list has to be loaded again. Uses only services of
 * the base scope: the accounts are opened while the user sets the access code.
 */
export const openFirstAccounts = dedupe(
  (container: Container, known: readonly TradingAccount[], user: User): Promise<boolean> =>
    openDefaultAccounts(
      {
        client: container.get(HttpClient),
        analytics: container.get(Analytics),
        store: container.get(NamedStores).open('UserStorage'),
        log: container.get(Loggers).get('serviceAccounts'),
      },
      known,
      user,
    ),
);
