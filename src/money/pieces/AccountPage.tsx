import type { ReactNode } from 'react';
import { AccountUnavailable } from '../../accounts/addressed/AccountUnavailable';
import type { TradingAccount } from '../../accounts/model/account';
import { accountsFor } from '../../accounts/model/accountsFor';
import { AccountsService } from '../../accounts/model/accountsService';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { EmptyView } from '../../design/feedback/EmptyView';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { TransactionsService } from '../model/transactionsService';
import { AccountObstacle } from './AccountObstacle';
import styles from './AccountPage.module.css';
import { AccountPicker } from './AccountPicker';
import { LatestTransactions } from './LatestTransactions';
import { PaymentNotice } from './PaymentNotice';

interface Props {
  readonly title: string;
  readonly purpose: 'deposit' | 'withdraw' | 'transfer';
  /** Account in the page's address. */
  readonly accountId: string;
  readonly locationOf: (accountId: string) => string;
  /** Shown if no account is suitable. */
  readonly emptyText: string;
  readonly historyTitle: string;
  /** Reloads the content between the account and its history. */
  readonly onRefresh: () => Promise<unknown> | undefined;
  /** For other sources than accounts: the switch between them, and the content that replaces the account. */
  readonly choice?: ReactNode;
  readonly other?: ReactNode;
  /** `refresh` reloads the whole page. */
  readonly children: (account: TradingAccount, refresh: () => Promise<unknown>) => ReactNode;
}

const supportNames = { deposit: 'depositGateway', withdraw: 'withdraw', transfer: 'transfer' } as const;

/** Common layout of money pages: account, content and latest transactions. Changing the account only replaces what depends on it. */
export function AccountPage(props: Props) {
  const { title, purpose, accountId, locationOf, emptyText, historyTitle, onRefresh, choice, other, children } = props;
  const accounts = useService(AccountsService);
  const navigation = useService(NavigationKey);
  const transactions = useService(TransactionsService);
  const all = useValue(accounts.accounts);
  const addressed = useAddressedAccount(accounts, accountId, (id) => navigation.rename(locationOf(id)));
  const offered = accountsFor(purpose, all);
  const account = offered.find(({ id }) => id === addressed?.id) ?? (other ? offered[0] : undefined);
  const refresh = () => Promise.all([onRefresh(), account && transactions.list(account, purpose).revalidate()]);

  return (
    <SupportScreen title={title} screenName={supportNames[purpose]}>
      {account ? (
        <PullToRefresh onRefresh={refresh}>
          <div className={styles.content}>
            {choice}
            <Card hasNoPadding>{other ?? <AccountPicker account={account} offered={offered} />}</Card>
            {!other && <AccountObstacle account={account} />}
            <PaymentNotice />
            {children(account, refresh)}
            {!other && <LatestTransactions account={account} type={purpose} title={historyTitle} />}
          </div>
        </PullToRefresh>
      ) : offered.length > 0 || !accounts.isWhole ? (
        <>
          {choice}
          <AccountUnavailable account={addressed} reason={emptyText} offered={offered} />
        </>
      ) : (
        <EmptyView icon="wallet" text={emptyText} />
      )}
    </SupportScreen>
  );
}
