import { accountSettingsRequest } from '../accounts/model/accountSettings';
import { accountsRequest, chooseAccount, readAccounts } from '../accounts/model/accountsService';
import { HttpClient } from '../backend/http/client';
import { SecureStore } from '../backend/storage/secureStore';
import type { Container } from '../core/container';
import { activeAccountKey } from '../session/model/authService';
import { readUser } from '../session/model/user';
import { userRequest, walletRequest } from '../session/model/userService';
import { instrumentsRequest } from '../trading/model/symbolsService';
import { pages } from './router/pages';

const unread = (): void => undefined;

/** While the access code is typed there is time: what the first page will ask for is asked, and the client keeps the answers for it. */
export async function warmUp(container: Container): Promise<void> {
  const { askEarly } = container.get(HttpClient);
  const ask = async (): Promise<unknown> => {
    const [user, accounts, chosen] = await Promise.all([
      askEarly(userRequest, readUser),
      askEarly(accountsRequest, readAccounts),
      container.get(SecureStore).read(activeAccountKey),
      askEarly(walletRequest, unread).catch(unread),
    ]);
    const account = chooseAccount(accounts, chosen);
    return (
      account &&
      Promise.all([instrumentsRequest(account, user.countryId), accountSettingsRequest(account)].map((each) => askEarly(each, unread)))
    );
  };
  await Promise.all([ask(), pages.preload.load(), pages.markets.load(), import('./home/HomeFrame')]);
}
