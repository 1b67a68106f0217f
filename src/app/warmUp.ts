import { AccountSettingsService } from '../accounts/model/accountSettings';
import { AccountsService } from '../accounts/model/accountsService';
import { HttpClient } from '../backend/http/client';
import { NamedStores } from '../backend/storage/namedStores';
import { SecureStore } from '../backend/storage/secureStore';
import type { Container } from '../core/container';
import { Loggers } from '../core/loggers';
import { UserService } from '../session/model/userService';
import { QuoteBook } from '../trading/model/quoteBook';
import { SymbolsService } from '../trading/model/symbolsService';
import { pages } from './router/pages';

/**
 * While the access code is typed there is time. Services that nobody sees ask for what the first page will ask for, and
 * the client keeps the answers for it.
 */
export async function warmUp(container: Container): Promise<void> {
  const log = container.get(Loggers).get('flowSplash');
  const client = { send: container.get(HttpClient).askEarly };
  const stores = container.get(NamedStores);
  const users = new UserService(client, stores.open('UserStorage'), log);
  const accounts = new AccountsService(client, container.get(SecureStore), log);
  const symbols = new SymbolsService({
    client,
    accounts,
    settings: new AccountSettingsService(client, stores.open('MarketWatchListsPersistent')),
    quotes: new QuoteBook(),
    marketStatus: { update: () => undefined },
    countryId: () => users.user.value?.countryId,
    log,
  });
  const data = Promise.all([users.refresh(), accounts.refresh()]).then(() => symbols.load());
  await Promise.all([data, pages.preload.load(), pages.markets.load(), import('./home/HomeFrame')]);
}
