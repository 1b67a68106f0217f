import { AccountSettingsService } from '../../accounts/model/accountSettings';
import { AccountsService } from '../../accounts/model/accountsService';
import type { Container } from '../../core/container';
import { Loggers } from '../../core/logging/loggers';
import { DeviceSettings } from '../../platform/settings/deviceSettings';
import { TradingHubKey } from './tradingHub';
import { QuoteBook } from './quoteBook';
import { SymbolsService } from './symbolsService';
import { ratePairs } from './orderRules';
import { HistoryStore } from './historyStore';
import { LiveProfits } from './liveProfits';
import { OrdersStore } from './ordersStore';

export function registerUser(container: Container): void {
  const log = container.get(Loggers).get('flowPortfolio');

  container.singleton(LiveProfits, () => {
    const symbols = container.get(SymbolsService);
    const accounts = container.get(AccountsService);
    return new LiveProfits(container.get(QuoteBook), (name) => {
      const contract = symbols.find(name)?.contractSize;
      const account = accounts.active.value;
      return contract && account ? { contract, accountCurrency: account.currency } : undefined;
    });
  });

  // Made at the sign-in, not by the first page that shows them: an order placed from Markets waits for its place in the list.
  container.asyncSingleton(OrdersStore, async () => {
    const accounts = container.get(AccountsService);
    const settings = container.get(AccountSettingsService);
    const device = container.get(DeviceSettings);
    return new OrdersStore({
      hub: container.get(TradingHubKey),
      profits: container.get(LiveProfits),
      ordersPeriod: async (accountId) => {
        const account = accounts.find(accountId);
        const own = account && (await settings.read(account).catch(() => undefined));
        return own?.orderPeriod ?? device.orderPeriod;
      },
      // Of each pair only one way round exists; the broker leaves out the other.
      pricedBy: (held) => held.flatMap((name) => ratePairs(name, accounts.active.value?.currency ?? 'USD')),
      log,
    });
  });
  container.asyncSingleton(HistoryStore, async () => new HistoryStore(container.get(TradingHubKey), log));
}
