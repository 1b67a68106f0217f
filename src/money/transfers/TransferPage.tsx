import type { TradingAccount } from '../../accounts/model/account';
import { accountsFor } from '../../accounts/model/accountsFor';
import { AccountsService } from '../../accounts/model/accountsService';
import { accountMoney } from '../../accounts/model/accountText';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { HttpClient } from '../../backend/http/client';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import type { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/useHolder';
import { Card } from '../../design/controls/Card';
import { toasts } from '../../design/feedback/toasts';
import { Form } from '../../design/form/Form';
import { useForm } from '../../design/form/useForm';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { type MoneyNotice, transferNotice } from '../../verification/model/moneyRules';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { accountInAddress } from '../model/accountInAddress';
import { MoneySender } from '../model/moneySender';
import { isReady } from '../model/movementForm';
import { isAccount, type MoneySource } from '../model/movementLimits';
import { TransactionsService } from '../model/transactionsService';
import { AccountPicker } from '../pieces/AccountPicker';
import { AccountRow } from '../pieces/AccountRow';
import { ConfirmButton } from '../pieces/ConfirmButton';
import { MovementAmount } from '../pieces/MovementAmount';
import { MovementCard } from '../pieces/MovementCard';
import formStyles from '../pieces/moneyForm.module.css';
import { OutcomeNotice } from '../pieces/OutcomeNotice';
import { WalletRow } from '../pieces/WalletRow';
import { TransferFormHolder } from './transferFormHolder';

/** Out of an account. */
export function TransferPage({ params }: PageProps<typeof routes.newTransferFrom>) {
  const all = useValue(useService(AccountsService).accounts);
  return <Transfer from={accountInAddress(all, params.accountId)} isToOthers={params.transferToAccountType === 'others'} />;
}

/** Out of the e-wallet. */
export function WalletTransferPage({ params }: PageProps<typeof routes.newTransfer>) {
  const wallet = useValue(useService(UserService).wallet);
  return <Transfer from={wallet} isToOthers={params.transferToAccountType === 'others'} />;
}

interface Props {
  readonly from: MoneySource | undefined;
  /** Other clients' accounts: not offered. */
  readonly isToOthers: boolean;
}

function Transfer({ from, isToOthers }: Props) {
  const all = useValue(useService(AccountsService).accounts);
  const user = useValue(useService(UserService).user);
  const to = accountsFor('transferInternal', all, undefined).filter(({ id }) => id !== from?.id);
  const [first] = to;
  const isPossible = from && !isToOthers && (!isAccount(from) || accountsFor('transfer', [from], undefined).length > 0);
  if (!from || !isPossible) return <NoTransfer from={from} notice={{ text: 'transfer_not_allowed_warning_message' }} />;
  const notice = transferNotice(user);
  if (notice || !first) return <NoTransfer from={from} notice={notice ?? { text: 'transfer_no_available_accounts_to_transfer' }} />;
  return <TransferForm from={from} first={first} offered={to} />;
}

const useTitle = (from: MoneySource | undefined): string => {
  const { t } = useTexts();
  return t(!from || isAccount(from) ? 'transfer_page_title' : 'e_wallet_transfer_page_title');
};

function Source({ from }: { readonly from: MoneySource }) {
  const accounts = useService(AccountsService);
  const amounts = useService(AmountVisibility);
  return isAccount(from) ? (
    <AccountRow account={from} accounts={accounts} amounts={amounts} />
  ) : (
    <WalletRow wallet={from} amounts={amounts} />
  );
}

function NoTransfer({ from, notice }: { readonly from: MoneySource | undefined; readonly notice: MoneyNotice }) {
  const navigation = useService(NavigationKey);
  const kyc = useService(KYCService);
  return (
    <Screen title={useTitle(from)} onBack={() => navigation.pop()} actions={<SupportChatButton screenName="transfer" />}>
      <div className={formStyles.content}>
        {from && (
          <Card hasNoPadding>
            <Source from={from} />
          </Card>
        )}
        <MoneyNoticeCard notice={notice} onStep={kyc.takeStep} />
      </div>
    </Screen>
  );
}

interface FormProps {
  readonly from: MoneySource;
  readonly first: TradingAccount;
  readonly offered: readonly TradingAccount[];
}

function TransferForm({ from, first, offered }: FormProps) {
  const accounts = useService(AccountsService);
  const amounts = useService(AmountVisibility);
  const kyc = useService(KYCService);
  const navigation = useService(NavigationKey);
  const sender = useService(MoneySender);
  const services = {
    client: useService(HttpClient),
    users: useService(UserService),
    transactions: useService(TransactionsService),
    analytics: useService(Analytics),
    log: useService(Loggers).get('flowTransfer'),
  };
  const { t } = useTexts();
  const title = useTitle(from);
  const holder = useHolder(() => {
    const onWalletDone = (amount: Parameters<typeof accountMoney>[1]): void =>
      toasts.show({ text: t('transfer_completed_toast_message', { value: accountMoney(from, amount) }), tone: 'success' });
    return new TransferFormHolder({ ...services, accounts, navigation, sender, onWalletDone }, { from, to: first });
  });
  const { data } = useHolderState(holder);
  const form = useForm({
    values: { amount: data?.amount ?? '' },
    onChange: (_, { amount }) => void holder.add({ type: 'ValidateTransferMyAccountEvent', amount }),
    send: () => holder.send({ type: 'SubmitTransferMyEvent' }),
  });
  if (!data) return null;

  const choose = (id: string): void => {
    const chosen = accounts.find(id);
    if (chosen && id !== data.to.id) void holder.add({ type: 'SelectToAccountTransferMyEvent', account: chosen });
  };

  return (
    <Form form={form} className={formStyles.form}>
      <Screen
        title={title}
        onBack={() => navigation.pop()}
        actions={<SupportChatButton screenName="transfer" />}
        footer={<ConfirmButton isReady={isReady(data)} isBusy={form.isBusy} sender={sender} />}
      >
        <div className={formStyles.content}>
          <MovementCard
            from={<Source from={from} />}
            to={<AccountPicker account={data.to} offered={offered} accounts={accounts} amounts={amounts} onChoose={choose} />}
          />
          <MovementAmount
            form={data}
            field={form.field('amount')}
            isDisabled={form.isBusy}
            onRetry={() => holder.add({ type: 'LoadTransferMyAccountEvent' })}
            onStep={kyc.takeStep}
          />
          <OutcomeNotice sender={sender} />
        </div>
      </Screen>
    </Form>
  );
}
