import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { accountStatus, type TradingAccount } from '../../accounts/model/account';
import { HttpClient } from '../../backend/http/httpClient';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { PageMemory } from '../../core/state/pageMemory';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { StateView } from '../../design/feedback/StateView';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { AccountPage } from '../pieces/AccountPage';
import { PaymentSystemList } from './PaymentSystemList';
import { PaymentSystemListSkeleton } from './PaymentSystemListSkeleton';
import type { PaymentServiceProvider } from './paymentServiceProvider';
import { PaymentSystems } from './paymentSystems';
import { PaymentSystemsHolder } from './paymentSystemsHolder';

/** Selects an account and a payment method. */
export function DepositsPage({ params: { accountId } }: PageProps<typeof routes.deposits>) {
  const analytics = useService(Analytics);
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  const refresh = useRef<() => Promise<unknown>>(null);
  useEffect(() => {
    if (!navigation.isReturn) analytics.logEvent('deposit_menu_opened');
  }, [navigation, analytics]);

  return (
    <AccountPage
      title={t('deposit_gateway_title')}
      purpose="deposit"
      accountId={accountId}
      locationOf={(id) => routes.deposits.location({ accountId: id })}
      emptyText={t('payment_system_no_psp_warning')}
      historyTitle={t('deposit_gateway_history_title')}
      onRefresh={() => refresh.current?.()}
    >
      {(account, refreshPage) => (
        <AccountDeposits key={`${account.id} ${accountStatus(account)}`} account={account} refresh={refresh} onRetry={refreshPage} />
      )}
    </AccountPage>
  );
}

interface AccountProps {
  readonly account: TradingAccount;
  /** Receives the function that reloads the payment methods. */
  readonly refresh: Ref<() => Promise<unknown>>;
  readonly onRetry: () => Promise<unknown>;
}

function AccountDeposits({ account, refresh, onRetry }: AccountProps) {
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const kyc = useService(KYCService);
  const services = {
    account,
    systems: useService(PaymentSystems),
    memory: useService(PageMemory),
    client: useService(HttpClient),
    kyc,
    users: useService(UserService),
    configuration: useService(RemoteConfiguration),
    log: useService(Loggers).get('flowDeposit'),
  };
  const { message } = useTexts();
  const holder = useHolder(() => new PaymentSystemsHolder(services));
  const state = useHolderState(holder);

  const open = ({ id, title }: PaymentServiceProvider): void => {
    analytics.logEvent('deposit_clicked', { id: String(id), psp_name: title.defaultValue });
    void navigation.push(routes.newDeposit.location({ accountId: account.id, gateWayId: id, gateWayName: message(title) }));
  };

  useImperativeHandle(refresh, () => () => holder.add({ type: 'LoadPaymentSystemsEvent', isAgain: true }));

  return (
    <StateView state={state} loading={<PaymentSystemListSkeleton />} onRetry={onRetry}>
      {(data) =>
        data.notice ? (
          <MoneyNoticeCard notice={data.notice} onStep={kyc.takeStep} />
        ) : (
          <PaymentSystemList
            data={data}
            isDisabled={accountStatus(account) !== 'enabled'}
            onOpen={open}
            startId={services.memory.depositCategoryId}
            onCategory={(categoryId) => {
              services.memory.depositCategoryId = categoryId;
              void holder.add({ type: 'DescribePaymentSystemsEvent', categoryId });
            }}
            onStep={kyc.takeStep}
          />
        )
      }
    </StateView>
  );
}
