import { AccountsService } from '../../accounts/model/accountsService';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/logging/loggers';
import { HttpClient } from '../../backend/http/client';
import { NamedStores } from '../../backend/storage/namedStores';
import { UserService } from '../../session/model/userService';
import { TradingHubKey } from '../model/tradingHub';
import { CandleChartRepository } from './candleChartRepository';

export function registerUser(container: Container): void {
  container.singleton(
    CandleChartRepository,
    () =>
      new CandleChartRepository({
        client: container.get(HttpClient),
        hub: container.get(TradingHubKey),
        serverOf: (accountId) => container.get(AccountsService).find(accountId)?.serverId,
        store: container.get(NamedStores).open('CandleChart'),
        userId: () => container.get(UserService).user.value?.id,
        log: container.get(Loggers).get('flowTrading'),
      }),
  );
}
