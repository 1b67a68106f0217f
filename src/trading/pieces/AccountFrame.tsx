import type { ReactNode } from 'react';
import { AccountStatusBanner } from '../../accounts/list/AccountStatusBanner';
import { ActiveAccountHeader } from '../../accounts/list/ActiveAccountHeader';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { AmountVisibility } from '../../accounts/model/amountVisibility';
import { useValue } from '../../core/useHolder';
import { PageTitle } from '../../design/page/PageTitle';
import type { LiveProfits } from '../model/liveProfits';
import type { TradingHub } from '../model/tradingHub';
import styles from './AccountFrame.module.css';
import { ConnectionBanner } from './ConnectionBanner';

interface Props {
  readonly title: string;
  readonly accounts: AccountsService;
  readonly amounts: AmountVisibility;
  readonly hub: Pick<TradingHub, 'connection' | 'withheld'>;
  readonly profits: Pick<LiveProfits, 'total'>;
  readonly tabs?: ReactNode;
  readonly children?: ReactNode;
}

/** A page of the selected account: whose it is, its tabs, and why prices stand still or nothing can be traded. */
export function AccountFrame({ title, accounts, amounts, hub, profits, tabs, children }: Props) {
  const account = useValue(accounts.active);
  return (
    <div className={styles.page}>
      <ActiveAccountHeader accounts={accounts} amounts={amounts} floating={profits.total} />
      <main className={styles.main}>
        <PageTitle isSpoken>{title}</PageTitle>
        {tabs}
        {/* A disabled account is refused the connection: one strip says so. */}
        {account?.enabled && <ConnectionBanner hub={hub} />}
        <AccountStatusBanner accounts={accounts} />
        {children}
      </main>
    </div>
  );
}
