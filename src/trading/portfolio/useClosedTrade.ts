import { useEffect } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import type { ClosedTrade } from '../model/historyDays';
import { HistoryStore } from '../model/historyStore';
import { SymbolsService } from '../model/symbols/symbolsService';

interface ShownTrade {
  readonly trade: ClosedTrade;
  readonly account: TradingAccount;
  readonly iconUrl: string | undefined;
}

interface Search {
  /** Undefined while searching. */
  readonly shown: ShownTrade | undefined;
  /** Why the search failed. */
  readonly failure: unknown;
  readonly retry: () => Promise<void>;
}

/** The closed trade in a page's address. If there is none, the history opens instead. */
export function useClosedTrade(addressedId: string, orderId: number): Search {
  const navigation = useService(NavigationKey);
  const history = useService(HistoryStore);
  const symbols = useService(SymbolsService);
  const accounts = useService(AccountsService);
  const account = useValue(accounts.active);
  const isAddressed = useAddressedAccount(accounts, addressedId);
  const { data, error } = useValue(history.states);
  useValue(symbols.categories);
  // Trade ids are unique only per trading server.
  const trade = isAddressed ? history.find(orderId) : undefined;

  const accountId = account?.id;
  const isMissing = isAddressed && !trade && data !== undefined && data.accountId === accountId;
  useEffect(() => {
    if (isMissing && accountId !== undefined) {
      navigation.reset(routes.portfolio.location({ accountId, portfolioPageType: 'history' }));
    }
  }, [isMissing, accountId, navigation]);

  return {
    shown: trade && account && { trade, account, iconUrl: symbols.find(trade.symbol)?.iconUrl },
    failure: data ? undefined : error,
    retry: history.refresh,
  };
}
