import { useEffect } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import type { ClosedTrade } from '../model/historyDays';
import { HistoryStore } from '../model/historyStore';
import { OrdersStore } from '../model/ordersStore';
import type { TradingSymbol } from '../model/symbols/symbol';
import { SymbolsService } from '../model/symbols/symbolsService';

interface ShownTrade {
  readonly trade: ClosedTrade;
  readonly account: TradingAccount;
  readonly symbol: TradingSymbol | undefined;
}

interface Search {
  /** Undefined while searching. */
  readonly shown: ShownTrade | undefined;
  /** Why the search failed. */
  readonly failure: unknown;
  readonly retry: () => Promise<void>;
}

/** The closed trade in a page's address. If there is none, the portfolio opens instead. */
export function useClosedTrade(orderId: number): Search {
  const navigation = useService(NavigationKey);
  const history = useService(HistoryStore);
  const orders = useService(OrdersStore);
  const symbols = useService(SymbolsService);
  const accounts = useService(AccountsService);
  const account = useValue(accounts.active);
  const { data, error } = useValue(history.states);
  useValue(symbols.categories);
  const trade = history.find(orderId);

  const accountId = account?.id;
  const isMissing = !trade && data !== undefined && data.accountId === accountId;
  useEffect(() => {
    if (isMissing && accountId !== undefined) {
      // It may be open, among the records that cannot be read: the list of trades says that some are missing.
      const portfolioPageType = orders.isWhole$.value ? 'history' : 'trades';
      navigation.reset(routes.portfolio.location({ accountId, portfolioPageType }));
    }
  }, [isMissing, accountId, orders, navigation]);

  return {
    shown: trade && account && { trade, account, symbol: symbols.find(trade.symbol) },
    failure: data ? undefined : error,
    retry: history.refresh,
  };
}
