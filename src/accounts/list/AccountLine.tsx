import { useTexts } from '../../l10n/useTexts';
import type { TradingAccount } from '../model/account';
import { accountTypeName } from '../model/accountText';
import styles from './AccountLine.module.css';
import { AccountMark } from './AccountMark';

/** Shows which account is used: badge, name and number on one line. Only the name is truncated. */
export function AccountLine({ account }: { readonly account: TradingAccount }) {
  const { t } = useTexts();
  return (
    <span className={styles.line}>
      <AccountMark account={account} isSmall />
      <span className={styles.name} dir="auto">
        {accountTypeName(account, t)}
      </span>
      <span>· {account.number}</span>
    </span>
  );
}
