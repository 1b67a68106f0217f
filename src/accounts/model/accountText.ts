import { currencyDigits } from '../../core/currencyDigits';
import type { Decimal } from '../../core/decimal';
import { currencyMark, formatMoney, type MoneyOptions } from '../../l10n/money';
import type { TextsInUse } from '../../l10n/texts';
import { accountStatus, currencySign, currencyWord, type MoneyUnit, type TradingAccount } from './account';

/** An amount with its currency sign; "?" if the broker sent none. */
export const accountMoney = (unit: MoneyUnit, amount: Decimal | undefined, options?: MoneyOptions): string =>
  amount ? formatMoney(amount, { ...options, symbol: currencySign(unit) }) : `${currencyMark(currencySign(unit))}?`;

/** An amount for sentences: "42 USD". */
export const amountWithCurrency = (unit: MoneyUnit, amount: Decimal): string =>
  `${formatMoney(amount, { digits: currencyDigits(currencySign(unit)) })} ${currencyWord(unit)}`;

const withDemo = (isDemo: boolean, account_type: string, t: TextsInUse['t']): string =>
  isDemo ? t('account_type_of_demo', { account_type }) : account_type;

type Typed = Pick<TradingAccount, 'type' | 'typeName' | 'isDemo'>;

export const accountTypeName = ({ type, typeName = '', isDemo }: Typed, t: TextsInUse['t']): string =>
  withDemo(isDemo, type ? t(`account_type_${type}`) : typeName, t);

/** Type and number, for messages. */
export const accountLabel = (account: TradingAccount, t: TextsInUse['t']): string => `${accountTypeName(account, t)} · ${account.number}`;

export const shortAccountTypeName = ({ type, typeName = '', isDemo }: Typed, t: TextsInUse['t']): string =>
  withDemo(isDemo, type ? t(`account_type_${type}_short`) : typeName, t);

/** Why an account cannot be used for trades and money; undefined if it can. */
export function accountObstacle(account: TradingAccount, t: TextsInUse['t']): string | undefined {
  const status = accountStatus(account);
  if (status === 'enabled') return undefined;
  return t(status === 'readOnly' ? 'account_status_message_read_only' : 'terminal_trading_account_disabled');
}

/** Undefined for an account that works. */
export function accountStatusText(account: TradingAccount, t: TextsInUse['t']): string | undefined {
  switch (accountStatus(account)) {
    case 'archived':
      return t('trading_account_status_label_archived');
    case 'readOnly':
      return t('trading_account_status_label_read_only');
    case 'disabled':
      return t('client_status_disabled');
    case 'enabled':
      return undefined;
  }
}
