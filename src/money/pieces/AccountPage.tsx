import type { ReactNode } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { accountsFor } from '../../accounts/model/accountsFor';
import { AccountsService } from '../../accounts/model/accountsService';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { NavigationKey } from '../../core/navigation';
import { useService } from '../../core/services';
import { useValue } from '../../core/useHolder';
import { Card } from '../../design/controls/Card';
import { EmptyView } from '../../design/feedback/EmptyView';
import { Screen } from '../../design/page/Screen';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import { accountInAddress } from '../model/accountInAddress';
import styles from './AccountPage.module.css';
import { AccountPicker } from './AccountPicker';

interface Props {
  readonly title: string;
  readonly purpose: 'deposit' | 'withdraw' | 'transfer';
  /** Account of the page's address. */
  readonly accountId: string;
  readonly locationOf: (accountId: string) => string;
  /** When there is no account for the purpose. */
  readonly emptyText: string;
  /** Other sources than accounts: the choice between them, and the one that takes the accounts' place. */
  readonly choice?: ReactNode;
  readonly other?: ReactNode;
  readonly children: (account: TradingAccount) => ReactNode;
}

/** A page about the money of one account, which may be changed on it: only what belongs to the account changes then. */
export function AccountPage({ title, purpose, accountId, locationOf, emptyText, choice, other, children }: Props) {
  const accounts = useService(AccountsService);
  const amounts = useService(AmountVisibility);
  const navigation = useService(NavigationKey);
  const all = useValue(accounts.accounts);
  const active = useValue(accounts.active);
  useAddressedAccount(accounts, accountInAddress(all, accountId)?.id ?? accountId, {
    navigation: { isReturn: navigation.isReturn, replace: navigation.rename },
    locationOf,
  });
  const offered = accountsFor(purpose, all, active?.id);
  const account = offered.find(({ id }) => id === active?.id) ?? offered[0];

  return (
    <Screen title={title} onBack={() => navigation.pop()} actions={<SupportChatButton screenName={purpose} />}>
      {account ? (
        <div className={styles.content}>
          {choice}
          <Card hasNoPadding>{other ?? <AccountPicker account={account} offered={offered} accounts={accounts} amounts={amounts} />}</Card>
          {children(account)}
        </div>
      ) : (
        <EmptyView icon="wallet" text={emptyText} />
      )}
    </Screen>
  );
}
