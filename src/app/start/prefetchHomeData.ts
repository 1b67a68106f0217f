import { first } from 'rxjs';
import { accountSettingsRequest } from '../../accounts/model/accountSettingsService';
import { accountsRequest, firstAccount, readAccounts } from '../../accounts/model/accountsService';
import { HttpClient } from '../../backend/http/httpClient';
import { loadHubCode, preconnect } from '../../backend/hub/hubSocket';
import { NamedStores } from '../../backend/storage/namedStores';
import { SecureStore } from '../../backend/storage/secureStore';
import type { Container } from '../../core/container';
import { isEqual } from '../../core/isEqual';
import { AuthService, activeAccountKey } from '../../session/model/authService';
import { readUser } from '../../session/model/user';
import { userRequest, walletRequest } from '../../session/model/userService';
import { quoteSocket } from '../../trading/model/quotes/quoteSocket';
import { instrumentsRequest } from '../../trading/model/symbols/symbolsService';
import { tradingEndpoint } from '../../trading/model/tradingEndpoint';
import { openFirstAccounts } from '../entrance/openFirstAccounts';
import { loadAccountFrame } from '../router/enterPage';
import { pages } from '../router/pages';
import { type HomeAccount, lastHomeAccount } from './homeAccount';

const unread = (): void => undefined;

/** Prefetches the code of the first page while the user types the access code. */
export function prefetchHomeCode(): void {
  const parts = [pages.preload.load, pages.markets.load, loadAccountFrame, () => import('../home/HomeFrame'), loadHubCode];
  for (const load of parts) load().catch(unread);
  // Starts its worker.
  quoteSocket();
}

/** Prefetches the data of the first page. `HttpClient` returns it to the first equal request. */
export async function prefetchHomeData(container: Container): Promise<void> {
  const { prefetch } = container.get(HttpClient);
  const { status } = container.get(AuthService);
  const preferences = container.get(NamedStores).open('preferences');
  prefetch(walletRequest, unread).catch(unread);
  const user = prefetch(userRequest, readUser);
  // Awaited below, unless there is no account.
  user.catch(unread);
  const listed = prefetch(accountsRequest, readAccounts);
  listed.catch(unread);

  const prefetchFor = (account: HomeAccount): void => {
    const end = preconnect(account.id, tradingEndpoint(container, account));
    status.pipe(first((each) => each === 'signedOut')).subscribe(end);
    for (const each of [instrumentsRequest(account, account.countryId), accountSettingsRequest(account)])
      prefetch(each, unread).catch(unread);
  };
  const last = await lastHomeAccount.read(preferences);
  if (last) prefetchFor(last);

  let [accounts, chosen] = await Promise.all([listed, container.get(SecureStore).read(activeAccountKey)]);
  // Only right after a sign-in with password.
  if (accounts.length === 0 && !container.get(AuthService).lock.hasCode) {
    await openFirstAccounts(container, [], await user);
    accounts = await prefetch(accountsRequest, readAccounts);
  }
  const account = chosen === undefined ? firstAccount(accounts) : accounts.find(({ id }) => id === chosen);
  if (!account) return;
  const { id, number, serverId, group, type } = account;
  const home: HomeAccount = { id, number, serverId, group, type, countryId: (await user).countryId };
  if (isEqual(home, last)) return;
  prefetchFor(home);
  await lastHomeAccount.write(preferences, home);
}
