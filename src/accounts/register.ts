import { Analytics } from '../app/analytics/analytics';
import type { Container } from '../app/core/container';
import { Loggers } from '../app/core/logging/loggers';
import { HttpClient } from '../backend/client';
import { NamedStores } from '../backend/storage/namedStores';
import { SecureStore } from '../backend/storage/secureStore';
import { AccountSettingsService } from './accountSettings';
import { AccountsService } from './accountsService';
import { AmountVisibility } from './amountVisibility';
import { DefaultAccounts } from './defaultAccounts';

export function registerBase(container: Container): void {
  container.asyncSingleton(AmountVisibility, async () => {
    const store = container.get(NamedStores).open('SensitiveInfoPersistent');
    const visibility = new AmountVisibility(store, container.get(Loggers).get('flowProfile'));
    await visibility.load();
    return visibility;
  });
}

export function registerUser(container: Container): void {
  const loggers = container.get(Loggers);
  container.singleton(
    AccountsService,
    () => new AccountsService(container.get(HttpClient), container.get(SecureStore), loggers.get('serviceAccounts')),
  );
  container.singleton(AccountSettingsService, () => {
    const store = container.get(NamedStores).open('MarketWatchListsPersistent');
    return new AccountSettingsService(container.get(HttpClient), store);
  });
  container.singleton(
    DefaultAccounts,
    () =>
      new DefaultAccounts({ client: container.get(HttpClient), analytics: container.get(Analytics), log: loggers.get('serviceAccounts') }),
  );
}
