import { useCallback, useLayoutEffect, useMemo, useRef } from 'react';
import { AccountUnavailable } from '../../accounts/addressed/AccountUnavailable';
import { AccountsService } from '../../accounts/model/accountsService';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { PillTabBar } from '../../design/controls/PillTabBar';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { toasts } from '../../design/feedback/toasts';
import { MonthPicker } from '../../design/fields/MonthPicker';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import type { TransactionRecord, TransactionType } from '../model/transaction';
import { TransactionsService } from '../model/transactionsService';
import { transactionTypeNames } from '../model/transactionTypeNames';
import { AccountPicker } from '../pieces/AccountPicker';
import { HistoryList } from './HistoryList';
import styles from './HistoryPage.module.css';
import { HistorySkeleton } from './HistorySkeleton';
import { HistoryActivitiesHolder } from './historyActivitiesHolder';

const kinds: readonly TransactionType[] = ['all', 'deposit', 'withdraw', 'transfer'];

/** Deposits, withdrawals and transfers of one account. */
export function HistoryPage({ params }: PageProps<typeof routes.historyActivities>) {
  const { t } = useTexts();
  const navigation = useService(NavigationKey);
  const accounts = useService(AccountsService);
  const transactions = useService(TransactionsService);
  const log = useService(Loggers).get('flowTransactionHistory');
  const known = useValue(accounts.accounts);
  const accountId = useRef(params.accountId);
  const holder = useHolder(
    () =>
      new HistoryActivitiesHolder(
        { accountId: () => accountId.current, navigation, log },
        { kind: kinds.find((each) => each === params.transactionType) ?? 'all', month: params.month },
      ),
  );
  const { kind = 'all', month, asked } = useHolderState(holder).data ?? {};
  const { add } = holder;

  const locationOf = (id: string): string => routes.historyActivities.location({ accountId: id, transactionType: kind, month });
  const account = useAddressedAccount(accounts, params.accountId, (id) => navigation.replace(locationOf(id)));
  accountId.current = account?.id ?? params.accountId;

  const list = useMemo(() => account && transactions.list(account, kind, month), [transactions, account, kind, month]);
  const scroller = useRef<HTMLDivElement>(null);
  const tabs = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLDivElement>(null);
  /** Scroll position of the list of all months, while a single month is shown. */
  const left = useRef<number>(undefined);

  // A new list starts at its newest row, right below the tabs. Clearing the month restores the scroll position.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another kind shows another list
  useLayoutEffect(() => {
    const { current: element } = scroller;
    if (!element) return;
    const start = (rows.current?.offsetTop ?? 0) - (tabs.current?.offsetHeight ?? 0);
    element.scrollTop = (month ? undefined : left.current) ?? Math.min(element.scrollTop, start);
    if (!month) left.current = undefined;
  }, [kind, month]);

  const pushMonth = useCallback((date: Date) => add({ type: 'MonthGroupPushed', date }), [add]);
  const pickMonth = (date: Date): void => {
    left.current = scroller.current?.scrollTop;
    void add({ type: 'AddDateFilter', date });
  };
  const open = useCallback((record: TransactionRecord) => add({ type: 'ItemPushed', record }), [add]);

  const screen = { title: t('history_activities_title'), screenName: 'historyActivities' } as const;
  // Notifications keep leading here after their account is gone.
  if (!account && known.length > 0) {
    return (
      <SupportScreen {...screen}>
        <AccountUnavailable account={undefined} />
      </SupportScreen>
    );
  }
  return (
    <SupportScreen {...screen} hasNoPadding>
      <div ref={scroller} className={styles.content} data-scroll-restoration-id="history">
        <PullToRefresh onRefresh={() => list && holder.send({ type: 'Refreshed', list }).catch(toasts.fail)}>
          {account && (
            <div className={styles.account}>
              <Card hasNoPadding>
                <AccountPicker account={account} offered={known} />
              </Card>
            </div>
          )}
          <div ref={tabs} className={styles.tabs}>
            <PillTabBar
              tabs={kinds.map((value) => ({ value, label: t(transactionTypeNames[value]) }))}
              selected={kind}
              onSelect={(next) => {
                left.current = undefined;
                void add({ type: 'KindChanged', kind: next });
              }}
              label={t('history_activities_title')}
            />
          </div>
          <div ref={rows} className={styles.list}>
            {account && list ? (
              <HistoryList
                key={`${kind} ${month?.getTime()}`}
                list={list}
                account={account}
                month={month}
                onMonth={pushMonth}
                onOpen={open}
                onLoad={add}
              />
            ) : (
              <HistorySkeleton />
            )}
          </div>
        </PullToRefresh>
      </div>
      <MonthPicker
        isOpen={asked !== undefined}
        month={asked ?? new Date()}
        onPick={pickMonth}
        onClose={() => add({ type: 'AddDateFilter' })}
      />
    </SupportScreen>
  );
}
