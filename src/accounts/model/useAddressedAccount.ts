import { useEffect, useEffectEvent, useRef } from 'react';
import type { Navigation } from '../../core/routing/navigation';
import { useValue } from '../../core/state/useHolder';
import type { AccountsService } from './accountsService';

interface Following {
  readonly navigation: Pick<Navigation, 'isReturn' | 'replace'>;
  readonly locationOf: (accountId: string) => string;
}

/**
 * Selects the account in a page's address. On pages that show any account, the address follows a change of the selection, so
 * that going back never undoes it. Returns whether the selected account is the right one for the page.
 */
export function useAddressedAccount(
  accounts: Pick<AccountsService, 'accounts' | 'active' | 'select'>,
  accountId: string,
  following?: Following,
): boolean {
  const known = useValue(accounts.accounts);
  const activeId = useValue(accounts.active)?.id;
  const addressed = known.find(({ id }) => id === accountId);
  const canSelect = addressed?.enabled === true && !addressed.isArchived;
  const settled = useRef<string>(undefined);
  const isReturn = useEffectEvent(() => following?.navigation.isReturn);
  const follow = useEffectEvent((id: string) => following?.navigation.replace(following.locationOf(id)));

  useEffect(() => {
    if (activeId === undefined) return;
    const isNew = settled.current !== accountId;
    settled.current = accountId;
    if (activeId === accountId) return;
    if (isNew && canSelect && !isReturn()) accounts.select(accountId);
    else follow(activeId);
  }, [accounts, accountId, activeId, canSelect]);

  return activeId === accountId || !canSelect;
}
