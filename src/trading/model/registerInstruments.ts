import { AccountSettingsService } from '../../accounts/model/accountSettings';
import { AccountsService } from '../../accounts/model/accountsService';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/logging/loggers';
import { HttpClient } from '../../backend/http/client';
import { Endpoints } from '../../backend/http/endpoints';
import { TokenProviderKey } from '../../backend/http/tokenProvider';
import { UserService } from '../../session/model/userService';
import { hubConnector } from '../../backend/hub/hubSocket';
import { wakeUps } from '../../backend/hub/wakeUps';
import { MarketHoursLink } from './marketHours';
import { MarketStatus } from './marketStatus';
import { QuoteBook } from './quoteBook';
import { SymbolsService } from './symbolsService';

export function registerUser(container: Container): void {
  const loggers = container.get(Loggers);
  container.singleton(QuoteBook, () => new QuoteBook());
  container.singleton(MarketStatus, () => new MarketStatus(loggers.get('serviceSymbolMarketStatus')));
  container.singleton(MarketHoursLink, () => {
    const endpoints = container.get(Endpoints);
    return new MarketHoursLink({
      accounts: container.get(AccountsService),
      connector: (serverId) =>
        hubConnector(() => endpoints.hubUrl('symbols', serverId, 'symbols/settings'), container.get(TokenProviderKey)),
      marketStatus: container.get(MarketStatus),
      wakeUps,
      log: loggers.get('serviceSockets'),
    });
  });
  container.singleton(SymbolsService, () => {
    const users = container.get(UserService);
    return new SymbolsService({
      client: container.get(HttpClient),
      accounts: container.get(AccountsService),
      settings: container.get(AccountSettingsService),
      quotes: container.get(QuoteBook),
      marketStatus: container.get(MarketStatus),
      countryId: () => users.user.value?.countryId,
      log: loggers.get('flowTrading'),
    });
  });
}
