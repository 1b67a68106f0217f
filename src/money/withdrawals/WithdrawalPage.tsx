import { useEffect } from 'react';
import { currencyWord, type TradingAccount } from '../../accounts/model/account';
import { accountInAddress } from '../../accounts/model/accountInAddress';
import { accountsFor } from '../../accounts/model/accountsFor';
import { AccountsService } from '../../accounts/model/accountsService';
import { amountWithCurrency } from '../../accounts/model/accountText';
import { HttpClient } from '../../backend/http/httpClient';
import { wakeUps } from '../../core/async/wakeUps';
import type { Decimal } from '../../core/decimal';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { AmountSkeleton } from '../amounts/AmountSkeleton';
import { usePrefetchedReceipt } from '../history/usePrefetchedReceipt';
import { isAccount } from '../model/paymentLimits';
import { Payments } from '../model/payments';
import { AccountPicker } from '../pieces/AccountPicker';
import { PaymentFormPage } from '../pieces/PaymentFormPage';
import { DestinationDetails } from './DestinationDetails';
import { useDestination } from './useDestination';
import type { WithdrawalDestination } from './withdrawalDestination';
import { WithdrawalDestinations } from './withdrawalDestinations';
import { WithdrawalFormHolder } from './withdrawalFormHolder';

/** Form for a withdrawal. Leads back to the destinations if none is selected. */
export function WithdrawalPage({ params: { accountId }, extra }: PageProps<typeof routes.newWithdraw>) {
  const navigation = useService(NavigationKey);
  const account = accountInAddress(useService(AccountsService).accounts.value, accountId);
  const destination = useDestination(useService(WithdrawalDestinations), extra);
  const { t } = useTexts();
  const isLost = !account || destination === null;
  useEffect(() => {
    if (isLost) navigation.replace(routes.withdraws.location({ accountId }));
  }, [navigation, accountId, isLost]);
  if (isLost) return null;
  if (destination) return <WithdrawalForm account={account} destination={destination} />;
  return (
    <SupportScreen title={t('withdraw_gateway_title')} screenName="withdraw">
      <AmountSkeleton />
    </SupportScreen>
  );
}

function WithdrawalForm({ account, destination }: { readonly account: TradingAccount; readonly destination: WithdrawalDestination }) {
  const accounts = useService(AccountsService);
  const navigation = useService(NavigationKey);
  const payments = useService(Payments);
  const client = useService(HttpClient);
  const log = useService(Loggers).get('flowWithdraw');
  usePrefetchedReceipt();
  const { t, message } = useTexts();
  const holder = useHolder(() => {
    const nameOf = (from: TradingAccount, amount: Decimal): string =>
      t('payment_name_withdraw', { amount: amountWithCurrency(from, amount), destination: message(destination.title) });
    return new WithdrawalFormHolder({ client, accounts, payments, navigation, wakeUps, log, nameOf }, { from: account, to: destination });
  });
  const { data } = useHolderState(holder);
  const offered = accountsFor('withdraw', useValue(accounts.accounts));
  const isHeldBack = useValue(payments.underWay) !== undefined;
  const form = useForm({
    values: { amount: data?.amount ?? '', from: data?.from && isAccount(data.from) ? data.from.id : account.id },
    onChange: (change, { amount }) => {
      const chosen = change.from === undefined ? undefined : offered.find(({ id }) => id === change.from);
      if (chosen) void holder.add({ type: 'SelectWithdrawAccountEvent', account: chosen });
      void holder.add({ type: 'ValidateWithdrawAccountEvent', amount });
    },
    send: () => holder.send({ type: 'SubmitWithdrawMethodEvent' }),
    // The amount is in the unit of its account, so the draft has to keep both. During another payment it may be that one, typed again.
    draft: { name: `withdrawal ${destination.key}`, fields: isHeldBack ? ['from'] : ['amount', 'from'], endsOnSubmit: true },
  });
  const from = data?.from;
  if (!from || !isAccount(from)) return null;

  const choose = (id: string): void => {
    const chosen = accounts.find(id);
    if (!chosen || id === from.id) return;
    const isSameUnit = currencyWord(chosen) === currencyWord(from);
    form.change({ from: id, ...(!isSameUnit && { amount: '' }) });
  };

  return (
    <PaymentFormPage
      title={message(destination.title)}
      payment={data}
      form={form}
      amount={form.field('amount')}
      from={<AccountPicker account={from} offered={offered} onChoose={choose} />}
      to={<DestinationDetails destination={destination} />}
      onRetry={() => holder.add({ type: 'LoadWithdrawAccountEvent' })}
    />
  );
}
