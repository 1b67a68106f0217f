import { memo, type ReactNode } from 'react';
import { AmountText } from '../../accounts/list/Amount';
import { currencySign, type TradingAccount } from '../../accounts/model/account';
import { Icon, type IconName } from '../../design/icons/Icon';
import { formatDate } from '../../l10n/dates';
import { currencyMark, formatMoney } from '../../l10n/money';
import type { TextsInUse } from '../../l10n/texts';
import { useTexts } from '../../l10n/useTexts';
import { currencyDisplay } from '../model/currency';
import type { TransactionRecord, TransactionType } from '../model/transaction';
import { transactionProgress } from '../model/transactionProgress';
import { transactionTypeNames } from '../model/transactionTypeNames';
import styles from './TransactionRow.module.css';

interface Props {
  readonly transaction: TransactionRecord;
  readonly account: TradingAccount;
  readonly onOpen: (transaction: TransactionRecord) => void;
}

const icons: { readonly [Type in TransactionType]?: IconName } = {
  deposit: 'deposit',
  withdraw: 'withdraw',
  transfer: 'transfer',
  bonus: 'gift',
};

/** One transaction in the history. Only pending and refused ones show their status. */
export const TransactionRow = memo(function TransactionRow({ transaction, account, onOpen }: Props) {
  const { t, message } = useTexts();
  const { type = 'undefined', typeName, date, status, statusName } = transaction;
  const progress = transactionProgress(status);
  return (
    <button type="button" className={styles.row} onClick={() => onOpen(transaction)}>
      <span className={styles.mark}>
        <Icon name={icons[type] ?? 'wallet'} size={20} />
      </span>
      <span className={styles.what}>
        <b dir="auto">{titleOf(transaction, t)}</b>
        <small>
          {type === 'undefined' && typeName ? message(typeName) : t(transactionTypeNames[type])}
          {'\u00a0·\u00a0'}
          {formatDate(date, 'timeAndDay')}
        </small>
      </span>
      <span className={styles.money} data-progress={progress}>
        <b>
          <AmountText>{amountOf(transaction, account)}</AmountText>
        </b>
        {progress === 'processing' && (
          // An unpaid transaction is not in progress.
          <small>{t(status === 'unpaid' ? 'transaction_status_name_unpaid' : 'transaction_status_name_in_progress')}</small>
        )}
        {progress === 'failed' && <small>{statusName ? message(statusName) : t('transaction_status_name_failed')}</small>}
      </span>
    </button>
  );
});

/** Source or target of the money, from the account owner's point of view. */
function titleOf(
  { type, title, accountNumber, from = '', fromText = '', to = '', toText = '' }: TransactionRecord,
  t: TextsInUse['t'],
): ReactNode {
  const unnamed = t('history_activities_transaction');
  switch (type) {
    case 'transfer': {
      const isOut = accountNumber !== undefined && accountNumber === from;
      return (
        <>
          <span className={styles.way}>{t(isOut ? 'transaction_overview_to' : 'transaction_overview_from')}</span>{' '}
          {isOut ? `${toText} ${to}` : `${fromText} ${from}`}
        </>
      );
    }
    case 'deposit':
      return fromText || unnamed;
    case 'withdraw':
      return toText || unnamed;
    default:
      return [toText, fromText].filter(Boolean).join(' / ') || title || unnamed;
  }
}

/** Amounts are in the account's unit: for a cent account in cents, whatever currency the record contains. */
function amountOf({ usdAmount, accountCurrency }: TransactionRecord, account: TradingAccount): string {
  const symbol = accountCurrency && account.type !== 'cent' ? currencyDisplay(accountCurrency) : currencySign(account);
  return usdAmount ? formatMoney(usdAmount, { symbol, showPlus: true, hasCents: true }) : `+${currencyMark(symbol)}--`;
}
