import { AccountBalance } from '../../accounts/list/AccountBalance';
import { AccountName } from '../../accounts/list/AccountName';
import type { TradingAccount } from '../../accounts/model/account';
import { Icon } from '../../design/icons/Icon';
import styles from './AccountRow.module.css';

interface Props {
  readonly account: TradingAccount;
  /** Opens the account list. Without it the account is fixed. */
  readonly onPress?: (() => void) | undefined;
}

/** The source or target of a payment, with its live balance. */
export function AccountRow({ account, onPress }: Props) {
  const content = (
    <>
      <AccountName account={account} end={<AccountBalance key={account.id} account={account} />} />
      {onPress && <Icon name="chevronDown" size={20} />}
    </>
  );
  return onPress ? (
    <button type="button" className={styles.row} aria-haspopup="dialog" onClick={onPress}>
      {content}
    </button>
  ) : (
    <div className={styles.row}>{content}</div>
  );
}
