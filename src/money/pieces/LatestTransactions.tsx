import { useEffect, useMemo } from 'react';
import type { TradingAccount } from '../../accounts/model/account';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { Copies } from '../../design/cards/Copies';
import { IconButton } from '../../design/controls/IconButton';
import { StateView } from '../../design/feedback/StateView';
import { useTexts } from '../../l10n/useTexts';
import type { TransactionType } from '../model/transaction';
import { TransactionsService } from '../model/transactionsService';
import styles from './LatestTransactions.module.css';
import { TransactionRow } from './TransactionRow';
import { TransactionRowSkeleton } from './TransactionRowSkeleton';

interface Props {
  readonly account: TradingAccount;
  readonly type: TransactionType;
  readonly title?: string | undefined;
}

const maxRows = 5;

/** The newest transactions of an account, with a link to all of them. Loads and fails independently of its surroundings. */
export function LatestTransactions({ account, type, title }: Props) {
  const { t } = useTexts();
  const transactions = useService(TransactionsService);
  const navigation = useService(NavigationKey);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other figures of an account are no other history
  const list = useMemo(() => transactions.list(account, type), [transactions, account.number, type]);
  const state = useValue(list.states);
  useEffect(() => void list.revalidate(), [list]);

  const accountId = account.id;
  return (
    <section>
      <header className={styles.head}>
        <h2>{title ?? t('history_activities_title')}</h2>
        <IconButton
          icon="forward"
          size={20}
          tone="quiet"
          label={`${title ?? t('history_activities_title')}: ${t('action_all')}`}
          onPress={() => void navigation.push(routes.historyActivities.location({ accountId, transactionType: type }))}
        />
      </header>
      <Card hasNoPadding>
        <StateView
          state={state}
          loading={
            <Copies count={3}>
              <TransactionRowSkeleton />
            </Copies>
          }
          onRetry={list.revalidate}
        >
          {({ transactions: known }) =>
            known.length > 0 ? (
              known
                .slice(0, maxRows)
                .map((transaction) => (
                  <TransactionRow
                    key={transaction.id}
                    transaction={transaction}
                    account={account}
                    onOpen={({ id: transactionId }) =>
                      void navigation.push(
                        routes.transactionOverview.location({ accountId, transactionId, logPath: 'flowTransactionHistory' }),
                      )
                    }
                  />
                ))
            ) : (
              <p className={styles.empty}>{t('history_activities_no_transactions_message')}</p>
            )
          }
        </StateView>
      </Card>
    </section>
  );
}
