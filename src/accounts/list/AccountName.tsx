import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/useTexts';
import type { TradingAccount } from '../model/account';
import { accountTypeName } from '../model/accountText';
import { AccountMark } from './AccountMark';
import styles from './AccountName.module.css';

interface Props {
  readonly account: TradingAccount;
  /** Ends the line of the number: the balance, or why the account cannot be used. */
  readonly end?: ReactNode;
}

/** The content of an account's row, 64 px high: its name on a line of its own, below it number and balance. */
export function AccountName({ account, end }: Props) {
  const { t } = useTexts();
  return (
    <>
      <AccountMark account={account} />
      <span className={styles.name}>
        <strong dir="auto">{accountTypeName(account, t)}</strong>
        <small>{account.number}</small>
        {end && <span className={styles.end}>{end}</span>}
      </span>
    </>
  );
}
