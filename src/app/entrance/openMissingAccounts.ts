import type { TradingAccount } from '../../accounts/model/account';
import { openDefaultAccounts } from '../../accounts/model/openDefaultAccounts';
import { HttpClient } from '../../backend/http/httpClient';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { Analytics } from '../../platform/analytics/analytics';
import type { User } from '../../session/model/user';

/** Uses only services of the base scope: a new user's accounts are opened while they set the access code. */
export const openMissingAccounts = (container: Container, known: readonly TradingAccount[], user: User): Promise<boolean> =>
  openDefaultAccounts(
    { client: container.get(HttpClient), analytics: container.get(Analytics), log: container.get(Loggers).get('serviceAccounts') },
    known,
    user,
  );
