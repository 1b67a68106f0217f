import { AccountSettingsService } from '../../accounts/accountSettings';
import { AccountsService } from '../../accounts/accountsService';
import type { Container } from '../../app/core/container';
import { Loggers } from '../../app/core/logging/loggers';
import { DeviceSettings } from '../../app/settings/deviceSettings';
import { Connectivity } from '../../backend/connectivity';
import { Endpoints } from '../../backend/endpoints';
import { TokenProviderKey } from '../../backend/tokenProvider';
import { QuoteBook } from '../instruments/quoteBook';
import { AccountSockets } from './accountSockets';
import { hubConnector } from './hubSocket';
import { TradingHubKey } from './tradingHub';
import { isSeen, wakeUps } from './wakeUps';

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
