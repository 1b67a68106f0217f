import type { Decimal } from '../../core/decimal';
import { formatMoney } from '../../l10n/money';
import type { TextsInUse } from '../../l10n/texts';
import type { AccountType } from '../model/account';

/** Description of an account type. Two of them mention the minimum deposit, if there is one. */
export function accountTypeDescription(type: AccountType, minDeposit: Decimal | undefined, t: TextsInUse['t']): string {
  const minimum_deposit = minDeposit?.gt(0) && formatMoney(minDeposit, { symbol: '$' });
  switch (type) {
    case 'mini':
      return minimum_deposit
        ? t('account_type_mini_description_minimum_deposit', { minimum_deposit })
        : t('account_type_mini_description_no_deposit');
    case 'cent':
      return minimum_deposit
        ? t('apptype_account_type_cent_description', { minimum_deposit })
        : t('account_type_cent_description_no_deposit');
    case 'pro':
      return t('apptype_account_type_pro_description');
    default:
      return t(`account_type_${type}_description`);
  }
}
