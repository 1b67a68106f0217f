import type { ReactNode } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { accountsFor } from '../../accounts/model/accountsFor';
import { AccountsService } from '../../accounts/model/accountsService';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { EmptyView } from '../../design/feedback/EmptyView';
import { PullToRefresh } from '../../design/page/PullToRefresh';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { accountInAddress } from '../model/accountInAddress';
import { TransactionsService } from '../model/transactionsService';
import { AccountObstacle } from './AccountObstacle';
import styles from './AccountPage.module.css';
import { AccountPicker } from './AccountPicker';
import { LatestTransactions } from './LatestTransactions';

interface Props {
  readonly title: string;
  readonly purpose: 'deposit' | 'withdraw' | 'transfer';
  /** Account of the page's address. */
  readonly accountId: string;
  readonly locationOf: (accountId: string) => string;
  /** When there is no account for the purpose. */
  readonly emptyText: string;
  readonly historyTitle: string;
  /** Fetches anew what stands between the account and its movements. */
  readonly onRefresh: () => Promise<unknown> | undefined;
  /** Other sources than accounts: the choice between them, and the one that takes the accounts' place. */
  readonly choice?: ReactNode;
  readonly other?: ReactNode;
  /** `refresh` fetches the whole page anew. */
  readonly children: (account: TradingAccount, refresh: () => Promise<unknown>) => ReactNode;
}

const supportNames = { deposit: 'depositGateway', withdraw: 'withdraw', transfer: 'transfer' } as const;

/** Where money begins to move: the account, what can be done with it, its latest movements. Another account changes only what belongs to it. */
export function AccountPage(props: Props) {
  const { title, purpose, accountId, locationOf, emptyText, historyTitle, onRefresh, choice, other, children } = props;
  const accounts = useService(AccountsService);
  const amounts = useService(AmountVisibility);
  const navigation = useService(NavigationKey);
  const transactions = useService(TransactionsService);
  const all = useValue(accounts.accounts);
  const active = useValue(accounts.active);
  useAddressedAccount(accounts, accountInAddress(all, accountId)?.id ?? accountId, {
    navigation: { isReturn: navigation.isReturn, replace: navigation.rename },
    locationOf,
  });
  const offered = accountsFor(purpose, all, active?.id);
  const account = offered.find(({ id }) => id === active?.id) ?? offered[0];
  const refresh = () => Promise.all([onRefresh(), account && transactions.list(account, purpose).revalidate()]);

  return (
    <SupportScreen title={title} screenName={supportNames[purpose]}>
      {account ? (
        <PullToRefresh onRefresh={refresh}>
          <div className={styles.content}>
            {choice}
            <Card hasNoPadding>{other ?? <AccountPicker account={account} offered={offered} accounts={accounts} amounts={amounts} />}</Card>
            {!other && <AccountObstacle account={account} />}
            {children(account, refresh)}
            {!other && <LatestTransactions {...{ account, transactions, amounts, navigation }} type={purpose} title={historyTitle} />}
          </div>
        </PullToRefresh>
      ) : (
        <EmptyView icon="wallet" text={emptyText} />
      )}
    </SupportScreen>
  );
}
