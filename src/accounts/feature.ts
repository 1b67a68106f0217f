import { Analytics } from '../platform/analytics/analytics';
import type { Container } from '../core/container';
import { Loggers } from '../core/logging/loggers';
import { HttpClient } from '../backend/http/client';
import { NamedStores } from '../backend/storage/namedStores';
import { SecureStore } from '../backend/storage/secureStore';
import { AccountSettingsService } from './model/accountSettings';
import { AccountsService } from './model/accountsService';
import { AmountVisibility } from './model/amountVisibility';
import { DefaultAccounts } from './model/defaultAccounts';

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
