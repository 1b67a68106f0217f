import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { AccountStatusBanner } from '../../accounts/list/AccountStatusBanner';
import type { TradingAccount } from '../../accounts/model/account';
import { accountsFor } from '../../accounts/model/accountsFor';
import { AccountsService } from '../../accounts/model/accountsService';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { useAddressedAccount } from '../../accounts/model/useAddressedAccount';
import { HttpClient } from '../../backend/http/client';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/useHolder';
import { Card } from '../../design/controls/Card';
import { EmptyView } from '../../design/feedback/EmptyView';
import { StateView } from '../../design/feedback/StateView';
import { PullToRefresh } from '../../design/page/PullToRefresh';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { accountInAddress } from '../model/accountInAddress';
import { TransactionsService } from '../model/transactionsService';
import { AccountPicker } from '../pieces/AccountPicker';
import { LatestTransactions } from '../pieces/LatestTransactions';
import styles from './DepositsPage.module.css';
import { PaymentSystemList, PaymentSystemListSkeleton } from './PaymentSystemList';
import type { PaymentServiceProvider } from './paymentServiceProvider';
import { PaymentSystems } from './paymentSystems';
import { PaymentSystemsHolder } from './paymentSystemsHolder';

/** Which account gets money, and how it is paid. */
export function DepositsPage({ params: { accountId } }: PageProps<typeof routes.deposits>) {
  const accounts = useService(AccountsService);
  const amounts = useService(AmountVisibility);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const { t } = useTexts();
  const all = useValue(accounts.accounts);
  const active = useValue(accounts.active);
  // The page stays as it is when another account is chosen: only what belongs to the account changes.
  useAddressedAccount(accounts, accountInAddress(all, accountId)?.id ?? accountId, {
    navigation: { isReturn: navigation.isReturn, replace: navigation.rename },
    locationOf: (id) => routes.deposits.location({ accountId: id }),
  });
  const offered = accountsFor('deposit', all, active?.id);
  const account = offered.find(({ id }) => id === active?.id) ?? offered[0];

  const refresh = useRef<() => Promise<unknown>>(null);

  useEffect(() => analytics.logEvent('deposit_menu_opened'), [analytics]);

  return (
    <Screen title={t('deposit_gateway_title')} onBack={() => navigation.pop()} actions={<SupportChatButton screenName="depositGateway" />}>
      {account ? (
        <PullToRefresh onRefresh={() => refresh.current?.()}>
          <Card hasNoPadding>
            <AccountPicker account={account} offered={offered} accounts={accounts} amounts={amounts} />
          </Card>
          <AccountDeposits key={account.id} account={account} refresh={refresh} />
        </PullToRefresh>
      ) : (
        <EmptyView icon="wallet" text={t('payment_system_no_psp_warning')} />
      )}
    </Screen>
  );
}

interface AccountProps {
  readonly account: TradingAccount;
  /** Takes what fetches everything of the account anew. */
  readonly refresh: Ref<() => Promise<unknown>>;
}

function AccountDeposits({ account, refresh }: AccountProps) {
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const accounts = useService(AccountsService);
  const kyc = useService(KYCService);
  const services = {
    account,
    systems: useService(PaymentSystems),
    client: useService(HttpClient),
    kyc,
    users: useService(UserService),
    configuration: useService(RemoteConfiguration),
    log: useService(Loggers).get('flowDeposit'),
  };
  const transactions = useService(TransactionsService);
  const amounts = useService(AmountVisibility);
  const { t, message } = useTexts();
  const holder = useHolder(() => new PaymentSystemsHolder(services));
  const state = useHolderState(holder);
  const isRestricted = !account.enabled || account.readOnly;

  const open = ({ id, title }: PaymentServiceProvider): void => {
    analytics.logEvent('deposit_clicked', { id: String(id), psp_name: title.defaultValue });
    void navigation.push(routes.newDeposit.location({ accountId: account.id, gateWayId: id, gateWayName: message(title) }));
  };

  useImperativeHandle(refresh, () => async () => {
    const history = transactions.list(account, 'deposit').refresh();
    // A failure is told where the movements stand.
    await Promise.all([holder.add({ type: 'LoadPaymentSystemsEvent', isAgain: true }), history.catch(() => undefined)]);
  });

  return (
    <div className={styles.content}>
      {isRestricted && <AccountStatusBanner accounts={accounts} />}
      <StateView
        state={state}
        loading={<PaymentSystemListSkeleton />}
        onRetry={() => holder.add({ type: 'LoadPaymentSystemsEvent', isAgain: true })}
      >
        {(data) =>
          data.notice ? (
            <MoneyNoticeCard notice={data.notice} onStep={kyc.takeStep} />
          ) : (
            <PaymentSystemList
              data={data}
              isDisabled={isRestricted}
              onOpen={open}
              onCategory={(categoryId) => void holder.add({ type: 'DescribePaymentSystemsEvent', categoryId })}
              onStep={kyc.takeStep}
            />
          )
        }
      </StateView>
      <LatestTransactions
        account={account}
        type="deposit"
        title={t('deposit_gateway_history_title')}
        transactions={transactions}
        amounts={amounts}
        navigation={navigation}
      />
    </div>
  );
}
