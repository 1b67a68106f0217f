import { first } from 'rxjs';
import type { TradingAccount } from '../../accounts/model/account';
import { accountSettingsRequest } from '../../accounts/model/accountSettingsService';
import { accountsRequest, firstAccount, readAccounts } from '../../accounts/model/accountsService';
import { HttpClient } from '../../backend/http/httpClient';
import { preconnect } from '../../backend/hub/hubSocket';
import { SecureStore } from '../../backend/storage/secureStore';
import type { Container } from '../../core/container';
import { AuthService, activeAccountKey } from '../../session/model/authService';
import { readUser } from '../../session/model/user';
import { userRequest, walletRequest } from '../../session/model/userService';
import { instrumentsRequest } from '../../trading/model/symbols/symbolsService';
import { tradingEndpoint } from '../../trading/model/tradingEndpoint';
import { openFirstAccounts } from '../entrance/openFirstAccounts';
import { loadAccountFrame } from '../router/enterPage';
import { pages } from '../router/pages';

const unread = (): void => undefined;

/** Prefetches the code of the first page while the user types the access code. */
export function prefetchHomeCode(): void {
  for (const load of [pages.preload.load, pages.markets.load, loadAccountFrame, () => import('../home/HomeFrame')]) load().catch(unread);
}

/** Prefetches the data of the first page. `HttpClient` returns it to the first equal request. */
export async function prefetchHomeData(container: Container): Promise<void> {
  const { prefetch } = container.get(HttpClient);
  const { status } = container.get(AuthService);
  prefetch(walletRequest, unread).catch(unread);
  const user = prefetch(userRequest, readUser);
  // Handled by `prefetchAccount`, unless there is no account.
  user.catch(unread);
  const prefetchAccount = async (account: TradingAccount | undefined): Promise<void> => {
    if (!account) return;
    const end = preconnect(account.id, tradingEndpoint(container, account));
    status.pipe(first((each) => each === 'signedOut')).subscribe(end);
    const { countryId } = await user;
    await Promise.all([instrumentsRequest(account, countryId), accountSettingsRequest(account)].map((each) => prefetch(each, unread)));
  };

  let [accounts, chosen] = await Promise.all([prefetch(accountsRequest, readAccounts), container.get(SecureStore).read(activeAccountKey)]);
  // Accounts are only opened right after a sign-in with password: whoever finds a locked phone must not cause that.
  if (accounts.length === 0 && !container.get(AuthService).lock.hasCode) {
    await openFirstAccounts(container, [], await user);
    accounts = await prefetch(accountsRequest, readAccounts);
  }
  prefetchAccount(chosen === undefined ? firstAccount(accounts) : accounts.find(({ id }) => id === chosen)).catch(unread);
}
