import { useEffect, useRef } from 'react';
import { useValue } from '../app/core/useHolder';
import type { AccountsService } from './accountsService';

/**
 * The address of a page names its account: opened from a link, that account becomes the selected one. When the person selects
 * another one later, `onMoved` lets the address follow. Says whether the page may trust the selected account.
 */
export function useAddressedAccount(
  accounts: Pick<AccountsService, 'accounts' | 'active' | 'select'>,
  accountId: string,
  onMoved?: (accountId: string) => void,
): boolean {
  const known = useValue(accounts.accounts);
  const activeId = useValue(accounts.active)?.id;
  const addressed = known.find(({ id }) => id === accountId);
  const canSelect = addressed?.enabled === true && !addressed.isArchived;
  const settled = useRef<string>(undefined);
  const moved = useRef(onMoved);
  useEffect(() => {
    moved.current = onMoved;
  });

  useEffect(() => {
    if (activeId === undefined) return;
    const isNew = settled.current !== accountId;
    settled.current = accountId;
    if (activeId === accountId) return;
    if (isNew && canSelect) accounts.select(accountId);
    else moved.current?.(activeId);
  }, [accounts, accountId, activeId, canSelect]);

  return activeId === accountId || !canSelect;
}
