import { Activity, type ReactNode, useCallback, useEffect, useState } from 'react';
import { AccountsService } from '../../accounts/model/accountsService';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { PillTabBar } from '../../design/controls/PillTabBar';
import { useTexts } from '../../l10n/useTexts';
import type { ClosedTrade } from '../model/historyDays';
import type { TradeRecord } from '../model/tradingHub';
import { CloseOrDeleteOrder, useEndOrder } from '../orders/CloseOrDeleteOrder';
import { AccountFrame } from '../pieces/AccountFrame';
import { GroupsMenu } from './GroupsMenu';
import { HistoryTab } from './HistoryTab';
import { OrdersTab } from './OrdersTab';
import styles from './PortfolioPage.module.css';

const pageTypes = ['trades', 'orders', 'history'] as const;
type PortfolioPageType = (typeof pageTypes)[number];

/** Open trades, pending orders and the history of the active account. */
export function PortfolioPage({ params }: PageProps<typeof routes.portfolio>) {
  const { portfolioPageType, symbolToShow } = params;
  const accounts = useService(AccountsService);
  const navigation = useService(NavigationKey);

  const { t } = useTexts();
  const account = useValue(accounts.active);
  const [selected, setSelected] = useState<PortfolioPageType>(portfolioPageType);
  // Pressing the tab again opens the same address, which resets the page.
  useEffect(() => setSelected(params.portfolioPageType), [params]);
  const ending = useEndOrder();

  const accountId = account?.id;
  const open = useCallback(
    ({ id }: TradeRecord) => {
      if (accountId !== undefined) void navigation.push(routes.orderEdit.location({ accountId, orderId: id }));
    },
    [navigation, accountId],
  );
  const openClosed = useCallback(
    ({ id }: ClosedTrade) => {
      if (accountId !== undefined) void navigation.push(routes.tradeOverview.location({ accountId, orderId: id }));
    },
    [navigation, accountId],
  );

  const select = (type: PortfolioPageType): void => {
    setSelected(type);
    if (accountId !== undefined) navigation.rename(routes.portfolio.location({ accountId, portfolioPageType: type }));
  };

  const title = t('home_navigation_portfolio');
  if (!account) return <AccountFrame title={title} />;

  const list = (kind: 'trades' | 'orders'): ReactNode => (
    <OrdersTab
      kind={kind}
      isReadOnly={account.readOnly}
      symbolToShow={kind === portfolioPageType ? symbolToShow : undefined}
      onOpen={open}
      onEnd={ending.ask}
      onTrade={() => navigation.openTab(routes.markets.location({ accountId: account.id }))}
    />
  );
  const contents: Readonly<Record<PortfolioPageType, ReactNode>> = {
    trades: list('trades'),
    orders: list('orders'),
    history: <HistoryTab onOpen={openClosed} />,
  };

  return (
    <AccountFrame
      title={title}
      tabs={
        <PillTabBar
          tabs={[
            { value: 'trades', label: t('portfolio_tabbar_trade') },
            { value: 'orders', label: t('portfolio_tabbar_orders') },
            { value: 'history', label: t('portfolio_tabbar_history') },
          ]}
          selected={selected}
          onSelect={select}
          end={
            selected !== 'history' && (
              <span className={styles.menu}>
                <GroupsMenu kind={selected} />
              </span>
            )
          }
        />
      }
    >
      {pageTypes.map((type) => (
        <Activity key={`${account.id} ${type}`} mode={type === selected ? 'visible' : 'hidden'}>
          <div className={styles.content} data-scroll-restoration-id={type}>
            {contents[type]}
          </div>
        </Activity>
      ))}
      <CloseOrDeleteOrder account={account} asked={ending.asked} onClose={ending.close} />
    </AccountFrame>
  );
}
