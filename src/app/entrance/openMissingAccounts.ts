import type { TradingAccount } from '../../accounts/model/account';
import { openDefaultAccounts } from '../../accounts/model/openDefaultAccounts';
import { HttpClient } from '../../backend/http/httpClient';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { Analytics } from '../../platform/analytics/analytics';
import type { User } from '../../session/model/user';

/** Needs nothing that is there only for a signed-in client: a new one gets the first accounts while setting the access code. */
export const openMissingAccounts = (container: Container, known: readonly TradingAccount[], user: User): Promise<boolean> =>
  openDefaultAccounts(
    { client: container.get(HttpClient), analytics: container.get(Analytics), log: container.get(Loggers).get('serviceAccounts') },
    known,
    user,
  );
