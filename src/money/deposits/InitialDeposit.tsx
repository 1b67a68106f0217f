import { accountAmounts, type TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import { shortAccountTypeName } from '../../accounts/model/accountText';
import { useValue } from '../../core/state/useHolder';
import { Notice } from '../../design/feedback/Notice';
import { TaggedText } from '../../design/text/TaggedText';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { PaymentServiceProvider } from './paymentServiceProvider';

interface Props {
  readonly account: TradingAccount;
  readonly accounts: Pick<AccountsService, 'figures'>;
  readonly provider: PaymentServiceProvider;
}

/** Minimum of the first deposit; hidden once there is money on the account. */
export function InitialDeposit({ account, accounts, provider: { minAmount, accountCurrency } }: Props) {
  const { t } = useTexts();
  const { balance } = accountAmounts(account, useValue(accounts.figures(account.id)));
  if (!balance?.lte(0)) return null;
  const amount = `${formatMoney(minAmount)} ${accountCurrency.code}`;
  return (
    <Notice>
      <TaggedText text={t('deposit_initial_message', { trading_account_type: shortAccountTypeName(account, t), amount })} />
    </Notice>
  );
}
