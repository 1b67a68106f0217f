import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { AccountsService } from '../../accounts/model/accountsService';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { PillTabBar } from '../../design/controls/PillTabBar';
import { toasts } from '../../design/feedback/toasts';
import { MonthPicker } from '../../design/fields/MonthPicker';
import { PullToRefresh } from '../../design/page/PullToRefresh';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import type { TransactionRecord } from '../model/transaction';
import { TransactionsService } from '../model/transactionsService';
import { transactionTypeNames } from '../model/transactionTypeNames';
import { AccountPicker } from '../pieces/AccountPicker';
import { HistoryList } from './HistoryList';
import styles from './HistoryPage.module.css';
import { HistorySkeleton } from './HistorySkeleton';

const kinds = ['all', 'deposit', 'withdraw', 'transfer'] as const;
type Kind = (typeof kinds)[number];

/** Deposits, withdrawals and transfers of one account. */
export function HistoryPage({ params }: PageProps<typeof routes.historyActivities>) {
  const { t } = useTexts();
  const navigation = useService(NavigationKey);
  const accounts = useService(AccountsService);
  const amounts = useService(AmountVisibility);
  const transactions = useService(TransactionsService);
  const known = useValue(accounts.accounts);
  const isShown = useValue(amounts.isShown);

  const { transactionType } = params;
  const [kind, setKind] = useState<Kind>(kinds.find((each) => each === transactionType) ?? 'all');
  const [month, setMonth] = useState(params.month);
  /** Initial month of the picker while it is open. */
  const [asked, setAsked] = useState<Date>();

  const locationOf = (id: string): string => routes.historyActivities.location({ accountId: id, transactionType: kind });
  const account = useAddressedAccount(accounts, params.accountId, (id) => navigation.replace(locationOf(id)));
  const accountId = account?.id ?? params.accountId;

  const list = useMemo(() => account && transactions.list(account, kind, month), [transactions, account, kind, month]);
  const scroller = useRef<HTMLDivElement>(null);
  const tabs = useRef<HTMLDivElement>(null);
  const places = useRef(new Map<Kind, number>());

  const show = (nextKind: Kind, nextMonth: Date | undefined): void => {
    places.current.set(kind, scroller.current?.scrollTop ?? 0);
    setKind(nextKind);
    setMonth(nextMonth);
    // Keeps the address up to date, for a reload and for going back.
    navigation.rename(routes.historyActivities.location({ accountId, transactionType: nextKind, month: nextMonth }));
  };
  // Restores the scroll position of each tab; a new one starts below the tabs.
  useLayoutEffect(() => {
    const { current: element } = scroller;
    const start = tabs.current?.offsetTop ?? 0;
    if (element) element.scrollTop = places.current.get(kind) ?? Math.min(element.scrollTop, start);
  }, [kind]);

  const open = useCallback(
    ({ id: transactionId }: TransactionRecord) =>
      void navigation.push(routes.transactionOverview.location({ accountId, transactionId, logPath: 'flowTransactionHistory' })),
    [navigation, accountId],
  );

  return (
    <SupportScreen title={t('history_activities_title')} screenName="historyActivities" hasNoPadding>
      <div ref={scroller} className={styles.content} data-scroll-restoration-id="history">
        <PullToRefresh onRefresh={() => list?.refresh().catch(toasts.fail)}>
          {account && (
            <div className={styles.account}>
              <Card hasNoPadding>
                <AccountPicker account={account} offered={known} accounts={accounts} amounts={amounts} />
              </Card>
            </div>
          )}
          <div ref={tabs} className={styles.tabs}>
            <PillTabBar
              tabs={kinds.map((value) => ({ value, label: t(transactionTypeNames[value]) }))}
              selected={kind}
              onSelect={(next) => show(next, month)}
              label={t('history_activities_title')}
            />
          </div>
          <div className={styles.list}>
            {account && list ? (
              <HistoryList
                key={`${kind} ${month?.getTime()}`}
                list={list}
                account={account}
                isShown={isShown}
                month={month}
                onMonth={month ? () => show(kind, undefined) : setAsked}
                onOpen={open}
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
        onPick={(next) => show(kind, next)}
        onClose={() => setAsked(undefined)}
      />
    </SupportScreen>
  );
}
