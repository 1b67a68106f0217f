import { useTexts } from '../../l10n/useTexts';
import type { TradingAccount } from '../model/account';
import { accountTypeName } from '../model/accountText';
import { AccountMark } from './AccountMark';
import styles from './AccountName.module.css';

/** An account with its type and number, for the start of a row. */
export function AccountName({ account }: { readonly account: TradingAccount }) {
  const { t } = useTexts();
  return (
    <>
      <AccountMark account={account} />
      <span className={styles.name}>
        <strong dir="auto">{accountTypeName(account, t)}</strong>
        <small>{account.number}</small>
      </span>
    </>
  );
}
