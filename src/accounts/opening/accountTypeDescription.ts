import type { Decimal } from '../../core/decimal';
import { formatMoney } from '../../l10n/money';
import type { TextsInUse } from '../../l10n/texts';
import type { AccountType } from '../model/account';

/** Description of an account type; two of them mention the minimum deposit. */
export function accountTypeDescription(type: AccountType, minDeposit: Decimal | undefined, t: TextsInUse['t']): string {
  const minimum_deposit = minDeposit ? formatMoney(minDeposit, { symbol: '$' }) : '-';
  switch (type) {
    case 'mini':
      return t('account_type_mini_description_minimum_deposit', { minimum_deposit });
    case 'cent':
      return t('apptype_account_type_cent_description', { minimum_deposit });
    case 'pro':
      return t('apptype_account_type_pro_description');
    default:
      return t(`account_type_${type}_description`);
  }
}
