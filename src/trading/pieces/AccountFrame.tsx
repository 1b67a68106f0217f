import type { ReactNode } from 'react';
import { AccountStatusBanner } from '../../accounts/list/AccountStatusBanner';
import { ActiveAccountHeader } from '../../accounts/list/ActiveAccountHeader';
import { AccountsService } from '../../accounts/model/accountsService';
import type { FloatingProfit } from '../../accounts/model/floatingProfit';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { PageTitle } from '../../design/page/PageTitle';
import { LiveProfits } from '../model/liveProfits';
import { OrdersStore } from '../model/ordersStore';
import styles from './AccountFrame.module.css';
import { ConnectionBanner } from './ConnectionBanner';

interface Props {
  readonly title: string;
  readonly tabs?: ReactNode;
  readonly children?: ReactNode;
}

/** A sum without the trades that cannot be read would be wrong. */
const noProfit: FloatingProfit = { read: () => undefined, subscribe: () => () => undefined };

/** A page of the active account, with its header and tabs, and banners for stale prices and disabled trading. */
export function AccountFrame({ title, tabs, children }: Props) {
  const accounts = useService(AccountsService);
  const { total } = useService(LiveProfits);
  const isWhole = useValue(useService(OrdersStore).isWhole$);
  const account = useValue(accounts.active);
  return (
    <div className={styles.page}>
      <ActiveAccountHeader floating={isWhole ? total : noProfit} />
      <main className={styles.main}>
        <PageTitle isSpoken>{title}</PageTitle>
        {tabs}
        <AccountStatusBanner />
        {/* A disabled account is refused by the server; one banner is enough. */}
        {account?.enabled && <ConnectionBanner />}
        {children}
      </main>
    </div>
  );
}
