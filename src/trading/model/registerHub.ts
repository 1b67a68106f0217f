import { AccountSettingsService } from '../../accounts/model/accountSettings';
import { AccountsService } from '../../accounts/model/accountsService';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/logging/loggers';
import { DeviceSettings } from '../../platform/settings/deviceSettings';
import { Connectivity } from '../../backend/http/connectivity';
import { Endpoints } from '../../backend/http/endpoints';
import { TokenProviderKey } from '../../backend/http/tokenProvider';
import { QuoteBook } from './quoteBook';
import { AccountSockets } from './accountSockets';
import { hubConnector } from '../../backend/hub/hubSocket';
import { TradingHubKey } from './tradingHub';
import { isSeen, wakeUps } from '../../backend/hub/wakeUps';

export function registerUser(container: Container): void {
  container.singleton(TradingHubKey, () => {
    const accounts = container.get(AccountsService);
    const endpoints = container.get(Endpoints);
    const connectivity = container.get(Connectivity);
    const hub = new AccountSockets({
      accounts,
      settings: container.get(AccountSettingsService),
      connector: ({ serverId }) => hubConnector(() => endpoints.hubUrl('trading', serverId, 'trade'), container.get(TokenProviderKey)),
      quotes: container.get(QuoteBook),
      wakeUps,
      isSeen,
      // The hub may work while the rest of the broker is down, and a broker on this machine needs no network.
      isOnline: () => navigator.onLine || connectivity.isOnline.value,
      defaultQuotePeriod: container.get(DeviceSettings).quotePeriod,
      log: container.get(Loggers).get('serviceSockets'),
    });
    accounts.follow(hub.events);
    return hub;
  });
}
