import { useEffect, useEffectEvent, useState } from 'react';
import { useValue } from '../../core/state/useHolder';
import type { TradingAccount } from './account';
import { accountInAddress } from './accountInAddress';
import type { AccountsService } from './accountsService';

/**
 * For pages outside of trading: the account that the URL names, whichever account is selected. When the user selects another
 * account on the page, `onSelect` puts that one into the URL. Undefined if the broker does not list the account.
 */
export function useAddressedAccount(
  accounts: Pick<AccountsService, 'accounts' | 'selections'>,
  addressedId: string,
  onSelect?: (id: string) => void,
): TradingAccount | undefined {
  const [selectedId, setSelectedId] = useState(addressedId);
  const follow = useEffectEvent((id: string) => {
    setSelectedId(id);
    onSelect?.(id);
  });
  useEffect(() => {
    const selections = accounts.selections.subscribe(follow);
    return () => selections.unsubscribe();
  }, [accounts]);
  return accountInAddress(useValue(accounts.accounts), selectedId);
}
