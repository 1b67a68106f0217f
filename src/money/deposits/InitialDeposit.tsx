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

/** How much the first deposit must be; nothing where there is money already. */
export function InitialDeposit({ account, accounts, provider: { minAmount, accountCurrency } }: Props) {
  const { t } = useTexts();
  const { balance } = accountAmounts(account, useValue(accounts.figures(account.id)));
  if (!balance?.lte(0)) return null;
  const amount = `${formatMoney(minAmount)} ${accountCurrency?.code ?? ''}`.trim();
  return (
    <Notice>
      <TaggedText text={t('deposit_initial_message', { trading_account_type: shortAccountTypeName(account, t), amount })} />
    </Notice>
  );
}
