import { currencyWord } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { EmptyView } from '../../design/feedback/EmptyView';
import { MissingView } from '../../design/feedback/MissingView';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { StateView } from '../../design/feedback/StateView';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { useSupportChat } from '../../platform/supportChat/useSupportChat';
import { TransactionsService } from '../model/transactionsService';
import { overviewStatus } from './overviewStatus';
import { overviewTexts } from './overviewTexts';
import { TransactionOverview } from './TransactionOverview';
import { TransactionOverviewSkeleton } from './TransactionOverviewSkeleton';
import { TransactionOverviewHolder } from './transactionOverviewHolder';
import { useUnreadPayment } from './useUnreadPayment';

/** The page that "Close" opens, if the address contains one. */
function closedTo(path: string | undefined, accountId: string): string | undefined {
  const template = path && `${routes.tradingAccounts.template}/${path}`;
  const isPage = Object.values(routes).some((route) => route.template === template);
  return isPage ? template?.replace(':accountId', encodeURIComponent(accountId)) : undefined;
}

/** One deposit, withdrawal or transfer with its progress. "Close" reports the account to the page below. */
export function TransactionOverviewPage({ params, extra }: PageProps<typeof routes.transactionOverview>) {
  const { accountId, transactionId, logPath, enableBackButton, pathToPopUntilOnConfirm } = params;
  const { t } = useTexts();
  const navigation = useService(NavigationKey);
  const transactions = useService(TransactionsService);
  const log = useService(Loggers).get(logPath);
  const accounts = useService(AccountsService);
  const account = useValue(accounts.accounts).find(({ id }) => id === accountId);
  const isFresh = enableBackButton === false;
  const holder = useHolder(
    () => new TransactionOverviewHolder({ transactionId, isFresh, transactions, isVisible: () => !document.hidden, log }),
  );
  const state = useHolderState(holder);
  const reload = () => holder.add({ type: 'LoadTransactionOverviewEvent', isForced: true });
  const { data } = state;
  const read = useUnreadPayment(extra, data !== undefined);
  const askSupport = useSupportChat('transactionOverview');

  return (
    <SupportScreen
      title={data && ((!data.type && data.typeText) || t(overviewTexts(data.type).title))}
      onBack={isFresh ? undefined : () => navigation.pop()}
      screenName="transactionOverview"
      footer={
        <>
          {askSupport && data && overviewStatus(data, isFresh).look === 'failed' && (
            <Button variant="outlined" icon="chat" onPress={askSupport}>
              {t('profile_talk')}
            </Button>
          )}
          <Button
            onPress={() => {
              if (data) read();
              navigation.pop(accountId, closedTo(pathToPopUntilOnConfirm, accountId));
            }}
          >
            {t('transaction_overview_confirm_button')}
          </Button>
        </>
      }
    >
      <PullToRefresh onRefresh={reload}>
        {isFresh && !data && state.error !== undefined ? (
          <EmptyView icon="clock" tone="warn" text={t('payment_status_unknown')} />
        ) : (
          <StateView state={state} loading={<TransactionOverviewSkeleton />} missing={<MissingView />} onRetry={reload}>
            {(details) => <TransactionOverview details={details} currency={account && currencyWord(account)} isFresh={isFresh} />}
          </StateView>
        )}
      </PullToRefresh>
    </SupportScreen>
  );
}
