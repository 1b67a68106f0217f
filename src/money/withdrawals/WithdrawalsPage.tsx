import { useEffect } from 'react';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { useQuery } from '../../core/state/useQuery';
import { StateView } from '../../design/feedback/StateView';
import { useTexts } from '../../l10n/useTexts';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { needsApproval, type UserVerificationFlow, withdrawalNotice } from '../../verification/model/moneyRules';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { AccountPage } from '../pieces/AccountPage';
import { PageSection } from '../pieces/PageSection';
import { WaysSkeleton } from '../pieces/WaysSkeleton';
import { DestinationList } from './DestinationList';
import type { WithdrawalDestination } from './withdrawalDestination';
import { WithdrawalDestinations } from './withdrawalDestinations';

/** Selects the account and destination of a withdrawal. */
export function WithdrawalsPage({ params: { accountId } }: PageProps<typeof routes.withdraws>) {
  const users = useService(UserService);
  const kyc = useService(KYCService);
  const navigation = useService(NavigationKey);
  const destinations = useService(WithdrawalDestinations);
  const log = useService(Loggers).get('flowWithdraw');
  const { t } = useTexts();
  const user = useValue(users.user);
  const state = useQuery(destinations);
  const approval = `${needsApproval(user)} ${user?.bankCardStatus}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: approved users, and those with approved payment details, have other destinations
  useEffect(() => void destinations.load(), [destinations, approval]);

  /** The user can change the account in the form: afterwards the page shows the one that has paid. */
  const open = async (accountId: string, destination: WithdrawalDestination): Promise<void> => {
    // Destinations have no id: the address repeats that of the account.
    const paidFrom = await navigation.push<string>(routes.newWithdraw.location({ accountId, withdrawId: accountId }), destination);
    if (paidFrom && paidFrom !== accountId) navigation.replace(routes.withdraws.location({ accountId: paidFrom }));
  };
  const refresh = () =>
    Promise.all([users.refresh().catch((error: unknown) => log.exception('The user cannot be refreshed', error)), destinations.refresh()]);
  const takeStep = async (flow: UserVerificationFlow): Promise<void> => {
    await kyc.takeStep(flow);
    await refresh();
  };

  return (
    <AccountPage
      title={t('withdraw_gateway_title')}
      purpose="withdraw"
      accountId={accountId}
      locationOf={(id) => routes.withdraws.location({ accountId: id })}
      emptyText={t('withdraw_not_allowed_warning_message')}
      historyTitle={t('withdraw_gateway_history_title')}
      onRefresh={refresh}
    >
      {(account, refreshPage) => (
        <PageSection title={t('withdraw_gateway_to_title')}>
          <StateView state={state} loading={<WaysSkeleton />} onRetry={refreshPage}>
            {(known) =>
              known.length > 0 ? (
                <DestinationList
                  destinations={known}
                  isDisabled={!account.enabled}
                  onChoose={(destination) => void open(account.id, destination)}
                />
              ) : (
                <MoneyNoticeCard notice={withdrawalNotice(user)} onStep={takeStep} />
              )
            }
          </StateView>
        </PageSection>
      )}
    </AccountPage>
  );
}
