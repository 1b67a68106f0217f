import { AccountStatusBanner } from '../../accounts/list/AccountStatusBanner';
import type { TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/useHolder';
import { StateView } from '../../design/feedback/StateView';
import { PullToRefresh } from '../../design/page/PullToRefresh';
import { useTexts } from '../../l10n/useTexts';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { type UserVerificationFlow, withdrawalNotice } from '../../verification/model/moneyRules';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { TransactionsService } from '../model/transactionsService';
import { AccountPage } from '../pieces/AccountPage';
import { LatestTransactions } from '../pieces/LatestTransactions';
import moneyPage from '../pieces/moneyForm.module.css';
import { PageSection } from '../pieces/PageSection';
import { DestinationList, DestinationListSkeleton } from './DestinationList';
import { WithdrawalDestinations } from './withdrawalDestinations';
import { WithdrawalDestinationsHolder } from './withdrawalDestinationsHolder';

/** Which account money is taken from, and where it may go. */
export function WithdrawalsPage({ params: { accountId } }: PageProps<typeof routes.withdraws>) {
  const { t } = useTexts();
  return (
    <AccountPage
      title={t('withdraw_gateway_title')}
      purpose="withdraw"
      accountId={accountId}
      locationOf={(id) => routes.withdraws.location({ accountId: id })}
      emptyText={t('withdraw_not_allowed_warning_message')}
    >
      {(account) => <Withdrawals account={account} />}
    </AccountPage>
  );
}

function Withdrawals({ account }: { readonly account: TradingAccount }) {
  const accounts = useService(AccountsService);
  const users = useService(UserService);
  const kyc = useService(KYCService);
  const navigation = useService(NavigationKey);
  const transactions = useService(TransactionsService);
  const amounts = useService(AmountVisibility);
  const destinations = useService(WithdrawalDestinations);
  const log = useService(Loggers).get('flowWithdraw');
  const { t } = useTexts();
  const user = useValue(users.user);
  const holder = useHolder(() => new WithdrawalDestinationsHolder({ destinations, users, log }));
  const state = useHolderState(holder);

  const reload = () => holder.add({ type: 'LoadWithdrawMetodsCarouselEvent' });
  const refresh = async (): Promise<void> => {
    await Promise.all([
      users.refresh().catch((error: unknown) => log.exception('The client cannot be refreshed', error)),
      transactions
        .list(account, 'withdraw')
        .refresh()
        .catch(() => undefined),
      reload(),
    ]);
  };
  const takeStep = async (flow: UserVerificationFlow): Promise<void> => {
    await kyc.takeStep(flow);
    await refresh();
  };

  return (
    <PullToRefresh onRefresh={refresh}>
      <div className={moneyPage.content}>
        {(!account.enabled || account.readOnly) && <AccountStatusBanner accounts={accounts} />}
        <PageSection title={t('withdraw_gateway_to_title')}>
          <StateView state={state} loading={<DestinationListSkeleton />} onRetry={reload}>
            {(known) =>
              known.length > 0 ? (
                <DestinationList
                  destinations={known}
                  isDisabled={!account.enabled}
                  onChoose={(destination) =>
                    void navigation.push(routes.newWithdraw.location({ accountId: account.id, withdrawId: account.id }), destination)
                  }
                />
              ) : (
                <MoneyNoticeCard notice={withdrawalNotice(user)} onStep={takeStep} />
              )
            }
          </StateView>
        </PageSection>
        <LatestTransactions
          account={account}
          type="withdraw"
          title={t('withdraw_gateway_history_title')}
          transactions={transactions}
          amounts={amounts}
          navigation={navigation}
        />
      </div>
    </PullToRefresh>
  );
}
