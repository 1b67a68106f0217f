import { type ReactNode, useCallback, useEffect, useLayoutEffect, useState } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Screen } from '../../design/page/Screen';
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
  const moveTo = useCallback(
    (newId: string): void => {
      const { pathname, search } = window.location;
      navigation.replace(pathname.replace(/^\/[^/]+/, `/${encodeURIComponent(newId)}`) + search);
    },
    [navigation],
  );
  useEffect(() => {
    const selections = accounts.selections.subscribe((selectedId) => {
      setChosenId(selectedId);
      moveTo(selectedId);
    });
    return () => selections.unsubscribe();
  }, [accounts, moveTo]);

  const addAccount = async (): Promise<void> => {
    const serverType = account?.isDemo ? 'demo' : 'live';
    const newId = await navigation.push<string>(routes.newAccount.location({ serverType }));
    if (newId !== undefined) moveTo(newId);
  };

  if (!account || account.isArchived) {
    return (
      <Screen>
        <AccountUnavailable account={account} onAdd={addAccount} />
      </Screen>
    );
  }
  // The page shows the chosen account at once; the router needs some frames to change the URL. With any other account in the URL, the
  // page starts anew.
  return (active?.id === account.id || active?.id === chosenId) && children;
}
