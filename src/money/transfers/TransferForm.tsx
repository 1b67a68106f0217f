import type { TradingAccount } from '../../accounts/model/account';
import { AccountsService } from '../../accounts/model/accountsService';
import { accountMoney, amountWithCurrency } from '../../accounts/model/accountText';
import { HttpClient } from '../../backend/http/httpClient';
import { wakeUps } from '../../core/async/wakeUps';
import type { Decimal } from '../../core/decimal';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { toasts } from '../../design/feedback/toasts';
import { useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { usePrefetchedReceipt } from '../history/usePrefetchedReceipt';
import type { MoneySource } from '../model/paymentLimits';
import { Payments } from '../model/payments';
import { AccountPicker } from '../pieces/AccountPicker';
import { PaymentFormPage } from '../pieces/PaymentFormPage';
import { TransferSource } from './TransferSource';
import { TransferFormHolder } from './transferFormHolder';

interface Props {
  readonly title: string;
  readonly from: MoneySource;
  readonly first: TradingAccount;
  readonly offered: readonly TradingAccount[];
}

/** Form for a transfer. */
export function TransferForm({ title, from, first, offered }: Props) {
  const accounts = useService(AccountsService);
  const navigation = useService(NavigationKey);
  const payments = useService(Payments);
  const services = {
    client: useService(HttpClient),
    analytics: useService(Analytics),
    log: useService(Loggers).get('flowTransfer'),
  };
  const { t } = useTexts();
  usePrefetchedReceipt();
  const holder = useHolder(() => {
    const onWalletDone = (to: TradingAccount, amount: Decimal): void =>
      toasts.show({
        text: t('transfer_completed_toast_message', { value: accountMoney(from, amount) }),
        tone: 'success',
        about: routes.historyActivities.location({ accountId: to.id }),
      });
    const nameOf = (to: TradingAccount, amount: Decimal): string =>
      t('payment_name_transfer', { amount: amountWithCurrency(from, amount), account: to.number });
    return new TransferFormHolder({ ...services, accounts, navigation, payments, wakeUps, onWalletDone, nameOf }, { from, to: first });
  });
  const { data } = useHolderState(holder);
  const isHeldBack = useValue(payments.underWay) !== undefined;
  const form = useForm({
    values: { amount: data?.amount ?? '', to: data?.to.id ?? first.id },
    onChange: (change, { amount }) => {
      const chosen = offered.find(({ id }) => id === change.to && id !== data?.to.id);
      if (chosen) void holder.add({ type: 'SelectToAccountTransferMyEvent', account: chosen });
      void holder.add({ type: 'ValidateTransferMyAccountEvent', amount });
    },
    send: () => holder.send({ type: 'SubmitTransferMyEvent' }),
    // During another payment the amount may be that one, typed again.
    draft: { name: 'transfer', fields: isHeldBack ? ['to'] : ['amount', 'to'], endsOnSubmit: true },
  });
  if (!data) return null;

  return (
    <PaymentFormPage
      title={title}
      payment={data}
      form={form}
      amount={form.field('amount')}
      from={<TransferSource from={from} />}
      to={<AccountPicker account={data.to} offered={offered} onChoose={(to) => form.change({ to })} />}
      onRetry={() => holder.add({ type: 'LoadTransferMyAccountEvent' })}
    />
  );
}
