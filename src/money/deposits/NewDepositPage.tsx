import { useEffect, useState } from 'react';
import { accountStatus, type TradingAccount } from '../../accounts/model/account';
import { accountInAddress } from '../../accounts/model/accountInAddress';
import { AccountsService } from '../../accounts/model/accountsService';
import { Connectivity } from '../../backend/http/connectivity';
import { HttpClient } from '../../backend/http/httpClient';
import { wakeUps } from '../../core/async/wakeUps';
import { mapErrorToFailure } from '../../core/failures';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { Button } from '../../design/controls/Button';
import { EmptyView } from '../../design/feedback/EmptyView';
import { MissingView } from '../../design/feedback/MissingView';
import { Notice } from '../../design/feedback/Notice';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { Form } from '../../design/form/Form';
import { useDraft } from '../../design/form/useDraft';
import { useForm } from '../../design/form/useForm';
import { HtmlFrame } from '../../design/web/HtmlFrame';
import type { FramePageProps } from '../../design/web/useFramePage';
import { WebPageLayer } from '../../design/web/WebPageLayer';
import { Texts } from '../../l10n/texts';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { usePrefetchedReceipt } from '../history/usePrefetchedReceipt';
import { TransactionsService } from '../model/transactionsService';
import { AccountObstacle } from '../pieces/AccountObstacle';
import { AccountRow } from '../pieces/AccountRow';
import { DepositAmount } from './DepositAmount';
import { DepositFormSkeleton } from './DepositFormSkeleton';
import type { DepositDraft } from './depositDraft';
import { isDepositFormComplete } from './depositForm';
import type { PaymentPage } from './depositPayment';
import { InitialDeposit } from './InitialDeposit';
import { isPaymentOpen$ } from './isPaymentOpen';
import { LivenessChecks } from './livenessChecks';
import styles from './NewDepositPage.module.css';
import { NewDepositHolder } from './newDepositHolder';
import { OpenDeposits } from './openDeposits';
import { PaymentTabLayer } from './PaymentTabLayer';
import { ProviderFields } from './ProviderFields';
import { PaymentSystems } from './paymentSystems';

type FieldValues = Readonly<Record<string, string>>;
type Params = PageProps<typeof routes.newDeposit>['params'];

/** The form of one payment method. */
export function NewDepositPage({ params }: PageProps<typeof routes.newDeposit>) {
  const accounts = useService(AccountsService);
  const { t } = useTexts();
  const account = accountInAddress(useValue(accounts.accounts), params.accountId);
  return account ? (
    <DepositForm key={account.id} account={account} params={params} />
  ) : (
    <SupportScreen title={t('deposit_gateway_title')} screenName="deposit">
      <EmptyView icon="wallet" text={t('payment_system_no_psp_warning')} />
    </SupportScreen>
  );
}

function useDepositServices(account: TradingAccount, { gateWayId }: Params) {
  const navigation = useService(NavigationKey);
  const connectivity = useService(Connectivity);
  const texts = useService(Texts);
  const [payment, setPayment] = useState<FramePageProps & Pick<PaymentPage, 'isFramed' | 'isResumed'>>();
  const services = {
    account,
    providerId: gateWayId,
    systems: useService(PaymentSystems),
    client: useService(HttpClient),
    transactions: useService(TransactionsService),
    accounts: useService(AccountsService),
    draft: useDraft<DepositDraft>('deposit'),
    kyc: useService(KYCService),
    configuration: useService(RemoteConfiguration),
    users: useService(UserService),
    checks: useService(LivenessChecks),
    analytics: useService(Analytics),
    journal: useService(OpenDeposits),
    wakeUps,
    log: useService(Loggers).get('flowDeposit'),
    language: () => texts.locale.value.language,
    openTransaction: (transactionId: string) => {
      // An error of the last attempt would contradict the result.
      toasts.hide();
      navigation.replace(
        routes.transactionOverview.location({
          accountId: account.id,
          transactionId,
          logPath: 'flowDeposit',
          enableBackButton: false,
          showOpenTransition: false,
          pathToPopUntilOnConfirm: ':accountId/deposits',
        }),
      );
    },
    pay: ({ url, returnUrl, isFramed, isResumed, isAnotherUnpaid }: PaymentPage) =>
      new Promise<boolean>((resolve) => {
        isPaymentOpen$.next(!isAnotherUnpaid);
        setPayment({
          url,
          isFramed,
          isResumed,
          successUrl: returnUrl,
          faultUrl: returnUrl,
          usesCamera: true,
          canReach: () => connectivity.check(),
          onEnd: (isReached) => {
            // After a payment the layer stays until the next page replaces this one, so that the form does not reappear.
            if (!isReached) {
              setPayment(undefined);
              isPaymentOpen$.next(false);
            }
            resolve(isReached);
          },
        });
      }),
  };
  useEffect(() => () => isPaymentOpen$.next(false), []);
  return { services, payment };
}

function DepositForm({ account, params }: { readonly account: TradingAccount; readonly params: Params }) {
  const navigation = useService(NavigationKey);
  const { t, message } = useTexts();
  const { services, payment } = useDepositServices(account, params);
  usePrefetchedReceipt();
  const holder = useHolder(() => new NewDepositHolder(services));
  const state = useHolderState(holder);
  const { data } = state;
  // The amount has the broker's name for it, so that its errors appear there.
  const form = useForm<FieldValues>({
    values: { ...data?.fieldValues, accountAmount: data?.amount ?? '' },
    onChange: ({ accountAmount, ...fieldValues }) => {
      if (accountAmount === undefined) void holder.add({ type: 'CustomFieldChanged', fieldValues: fieldValues as FieldValues });
    },
    refusals: (error) => {
      const accountAmount = mapErrorToFailure(error).fields.get('paymentAmount');
      return accountAmount && { accountAmount };
    },
    checks: Object.fromEntries(
      (data?.provider.fields ?? []).flatMap(({ key, required }) =>
        required ? [[key, (value: string) => (value.trim() ? undefined : t('label_required'))]] : [],
      ),
    ),
    send: () => holder.send({ type: 'ConfirmButtonPushed' }),
  });
  const listed = services.systems.listing(account)?.groups.flatMap(({ providers }) => providers);
  // Never the name in the address, which anybody can write.
  const title = data?.provider.title ?? listed?.find(({ id }) => id === params.gateWayId)?.title;
  const canBeSent = data && !data.notice && !data.provider.staticView;
  const isReady = accountStatus(account) === 'enabled' && data !== undefined && isDepositFormComplete(data);

  return (
    <Form isPage form={form} isSentByButton>
      <SupportScreen
        title={title ? message(title) : state.error ? t('deposit_gateway_title') : undefined}
        screenName="deposit"
        footer={
          canBeSent && (
            <Button type="submit" isBusy={form.isBusy} isDisabled={!form.isBusy && !isReady}>
              {t('button_title_confirm')}
            </Button>
          )
        }
      >
        <div className={styles.content}>
          <Card hasNoPadding>
            <AccountRow account={account} />
          </Card>
          <AccountObstacle account={account} />
          <StateView
            state={state}
            loading={<DepositFormSkeleton />}
            missing={<MissingView onLeave={() => navigation.pop()} />}
            onRetry={() => holder.add({ type: 'Load' })}
          >
            {(deposit) => {
              const { provider, notice } = deposit;
              if (notice) return <MoneyNoticeCard notice={notice} onStep={services.kyc.takeStep} />;
              if (provider.staticView) {
                return (
                  <div className={styles.html}>
                    <HtmlFrame html={provider.staticView} title={message(provider.title)} />
                  </div>
                );
              }
              return (
                <>
                  <DepositAmount
                    data={deposit}
                    error={form.field('accountAmount').error}
                    isDisabled={form.isBusy}
                    onAmount={(amount, isTyped) => {
                      form.change({ accountAmount: amount });
                      void holder.add({ type: 'AmountChanged', amount, isTyped });
                    }}
                    onCurrency={(code) => void holder.add({ type: 'CurrencyChanged', code })}
                  />
                  {deposit.isPriceNew && <Notice isReply>{t('deposit_payment_amount_changed')}</Notice>}
                  {deposit.isLate && <Notice isReply>{t('deposit_late')}</Notice>}
                  <InitialDeposit account={account} provider={provider} />
                  <div className={styles.fields}>
                    <ProviderFields fields={provider.fields} bind={form.field} />
                  </div>
                </>
              );
            }}
          </StateView>
        </div>
      </SupportScreen>
      <WebPageLayer page={payment?.isFramed ? payment : undefined} />
      <PaymentTabLayer
        url={payment?.isFramed === false ? payment.url : undefined}
        isResumed={payment?.isResumed}
        onClose={() => payment?.onEnd(false)}
      />
    </Form>
  );
}
