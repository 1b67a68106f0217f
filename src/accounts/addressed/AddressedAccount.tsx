import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { accountInAddress } from '../model/accountInAddress';
import { AccountsService } from '../model/accountsService';
import { AccountUnavailable } from './AccountUnavailable';

interface Props {
  /** From the URL of the page. */
  readonly accountId: string;
  readonly children: ReactNode;
}

/**
 * Wraps every trading page. Inside, `AccountsService.active` is always the account of the URL. If that account cannot be used, the
 * reason replaces the page. When the user selects another account, the page moves to it.
 */
export function AddressedAccount({ accountId, children }: Props) {
  const accounts = useService(AccountsService);
  const navigation = useService(NavigationKey);
  const account = accountInAddress(useValue(accounts.accounts), accountId);
  const active = useValue(accounts.active);
  const id = account?.id ?? accountId;
  const [chosenId, setChosenId] = useState<string>();
  if (chosenId !== undefined && chosenId === account?.id) setChosenId(undefined);

  // Before the first paint, so that the page never shows another account.
  useLayoutEffect(() => accounts.view(id), [accounts, id]);
  useEffect(() => {
    const selections = accounts.selections.subscribe((selectedId) => {
      setChosenId(selectedId);
      const { pathname, search } = window.location;
      navigation.replace(pathname.replace(/^\/[^/]+/, `/${encodeURIComponent(selectedId)}`) + search);
    });
    return () => selections.unsubscribe();
  }, [accounts, navigation]);

  if (!account || account.isArchived) return <AccountUnavailable account={account} />;
  // The page shows the chosen account at once; the router needs some frames to change the URL. With any other account in the URL, the
  // page starts anew.
  return (active?.id === account.id || active?.id === chosenId) && children;
}
