import type { TradingAccount } from '../../accounts/model/account';
import { AccountSettingsService } from '../../accounts/model/accountSettingsService';
import { AccountsService } from '../../accounts/model/accountsService';
import { type Container, ServiceKey } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { AuthService } from '../../session/model/authService';
import { SessionEndedFailure } from '../../session/model/sessionFailures';
import { UserService } from '../../session/model/userService';
import { MarketHoursLink } from '../../trading/model/symbols/marketHoursLink';
import { SymbolsService } from '../../trading/model/symbols/symbolsService';
import { TradingHubKey } from '../../trading/model/tradingHub';
import { EarlyStart } from './earlyStart';
import { openMissingAccounts } from './openMissingAccounts';

export const PrepareDataKey = new ServiceKey<() => Promise<TradingAccount | undefined>>('PrepareData');

const tag = 'PrepareDataFetchRequested';

/** What the signed-in area cannot do without: the user and an account to trade on. Everything else only begins to load. */
export async function prepareData(container: Container): Promise<TradingAccount | undefined> {
  const accounts = container.get(AccountsService);
  const log = container.get(Loggers).get('flowSplash');
  const users = container.get(UserService);
  // Opening the app has just loaded the user.
  const [user] = await Promise.all([
    users.user.value ?? users.refresh(),
    container
      .get(EarlyStart)
      .accounts()
      .then(() => accounts.refresh()),
  ]);

  // The services of a client who has left meanwhile are gone.
  if (container.get(AuthService).status.value !== 'authorized') throw new SessionEndedFailure();

  const isOpened = accounts.isWhole && (await openMissingAccounts(container, accounts.accounts.value, user));
  if (isOpened) await accounts.refresh();
  if (accounts.accounts.value.length === 0) {
    const text = 'Accounts are null or empty after default account creation';
    log.exception(text, text, tag);
  }
  if (accounts.active.value?.isArchived) {
    const usable = accounts.accounts.value.find(({ isArchived }) => !isArchived);
    if (usable) accounts.select(usable.id);
  }

  const settings = container.get(AccountSettingsService);
  for (const account of accounts.accounts.value) {
    settings.read(account).catch((error: unknown) => log.exception('Settings of an account cannot be read', error, tag));
  }
  container
    .get(SymbolsService)
    .load()
    .catch((error: unknown) => log.exception('Instruments cannot be loaded', error, tag));
  // Connect now and stay connected for as long as the client is signed in.
  container.get(TradingHubKey);
  container.get(MarketHoursLink);
  return accounts.active.value;
}
