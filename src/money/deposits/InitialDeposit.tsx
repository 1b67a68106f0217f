import type { TradingAccount } from '../../accounts/model/account';
import { shortAccountTypeName } from '../../accounts/model/accountText';
import { useAccountAmounts } from '../../accounts/model/useAccountAmounts';
import { currencyDigits } from '../../core/currencyDigits';
import { Notice } from '../../design/feedback/Notice';
import { TaggedText } from '../../design/text/TaggedText';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { PaymentServiceProvider } from './paymentServiceProvider';

interface Props {
  readonly account: TradingAccount;
  readonly provider: PaymentServiceProvider;
}

/** Minimum of the first deposit; hidden once there is money on the account. */
export function InitialDeposit({ account, provider: { minAmount, accountCurrency } }: Props) {
  const { t } = useTexts();
  const { balance } = useAccountAmounts(account);
  if (!balance?.lte(0)) return null;
  const amount = `${formatMoney(minAmount, { digits: currencyDigits(accountCurrency.code) })} ${accountCurrency.code}`;
  return (
    <Notice>
      <TaggedText text={t('deposit_initial_message', { trading_account_type: shortAccountTypeName(account, t), amount })} />
    </Notice>
  );
}
