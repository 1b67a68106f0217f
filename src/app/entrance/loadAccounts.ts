import { AccountsService } from '../../accounts/model/accountsService';
import { type Container, ServiceKey } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { AuthService } from '../../session/model/authService';
import { SessionEndedFailure } from '../../session/model/sessionFailures';
import { UserService } from '../../session/model/userService';
import { openFirstAccounts } from './openFirstAccounts';

/** Loads the accounts again, and opens the first ones of a new user if that has failed before. */
export const RefreshAccountsKey = new ServiceKey<() => Promise<void>>('RefreshAccounts');

export async function loadAccounts(container: Container): Promise<void> {
  const accounts = container.get(AccountsService);
  const users = container.get(UserService);
  await accounts.refresh();

  // After a sign-out the user's services are disposed.
  if (container.get(AuthService).status.value !== 'authorized') throw new SessionEndedFailure();

  const known = accounts.accounts.value;
  // Users who have accounts can use them even if their own record cannot be loaded.
  const user = users.user.value ?? (known.length === 0 ? await users.refresh() : undefined);
  const isOpened = accounts.isWhole && user !== undefined && (await openFirstAccounts(container, known, user));
  if (isOpened) await accounts.refresh();
  if (accounts.accounts.value.length === 0) {
    const text = 'Accounts are null or empty after default account creation';
    container.get(Loggers).get('flowSplash').exception(text, text, 'PrepareDataFetchRequested');
  }
}
