import { HttpClient } from '../backend/http/httpClient';
import { NamedStores } from '../backend/storage/namedStores';
import { SecureStore } from '../backend/storage/secureStore';
import type { UserFeature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { toasts } from '../design/feedback/toasts';
import { Texts } from '../l10n/texts';
import { Analytics } from '../platform/analytics/analytics';
import { AccountSettingsService } from './model/accountSettingsService';
import { AccountsService } from './model/accountsService';
import { accountLabel, accountStatusText } from './model/accountText';
import { AmountVisibility } from './model/amountVisibility';
import { TradingAccountCreationService } from './model/tradingAccountCreationService';

export const accounts: UserFeature = {
  name: 'Accounts',
  register(container) {
    const loggers = container.get(Loggers);

    container.asyncSingleton(AmountVisibility, async () => {
      const visibility = new AmountVisibility(container.get(NamedStores).open('SensitiveInfoPersistent'), loggers.get('flowProfile'));
      await visibility.load();
      return visibility;
    });
    container.singleton(AccountsService, () => {
      const accounts = new AccountsService(container.get(HttpClient), container.get(SecureStore), loggers.get('serviceAccounts'));
      accounts.restrictions.subscribe((account) => {
        const { t } = container.get(Texts).inUse.value;
        toasts.show({ text: `${accountLabel(account, t)}: ${accountStatusText(account, t)}` });
      });
      return accounts;
    });
    container.singleton(AccountSettingsService, () => {
      const store = container.get(NamedStores).open('MarketWatchListsPersistent');
      return new AccountSettingsService(container.get(HttpClient), store);
    });
    container.singleton(
      TradingAccountCreationService,
      () =>
        new TradingAccountCreationService({
          client: container.get(HttpClient),
          analytics: container.get(Analytics),
          log: loggers.get('serviceAccounts'),
        }),
    );
  },
  whenResumed(container) {
    const log = container.get(Loggers).get('serviceAccounts');
    container
      .get(AccountsService)
      .refresh()
      .catch((error: unknown) => log.exception('The accounts stay as they were', error, 'AccountsService'));
  },
};
