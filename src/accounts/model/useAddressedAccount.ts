import { useEffect, useEffectEvent, useRef } from 'react';
import type { Navigation } from '../../core/routing/navigation';
import { useValue } from '../../core/state/useHolder';
import type { AccountsService } from './accountsService';

interface Following {
  readonly navigation: Pick<Navigation, 'isReturn' | 'replace'>;
  readonly locationOf: (accountId: string) => string;
}

/**
 * The address of a page names its account: opened from a link, that account becomes the selected one. The address of a page that
 * shows any account follows when the person selects another one, and the way back to it never undoes the choice.
 * Says whether the page may trust the selected account.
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
