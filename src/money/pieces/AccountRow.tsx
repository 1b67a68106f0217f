import { AccountName } from '../../accounts/list/AccountName';
import { accountAmounts, type TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import { accountMoney } from '../../accounts/model/accountText';
import { type AmountVisibility, maskAmounts } from '../../accounts/model/amountVisibility';
import { useValue } from '../../core/state/useHolder';
import { Icon } from '../../design/icons/Icon';
import { MaskedText } from '../../design/text/MaskedText';
import styles from './AccountRow.module.css';

interface Props {
  readonly account: TradingAccount;
  readonly accounts: Pick<AccountsService, 'figures'>;
  readonly amounts: Pick<AmountVisibility, 'isShown'>;
  /** Opens the account list. Without it the account is fixed. */
  readonly onPress?: (() => void) | undefined;
}

/** The source or target of a payment, with its live balance. */
export function AccountRow({ account, accounts, amounts, onPress }: Props) {
  const content = (
    <>
      <AccountName account={account} end={<Balance key={account.id} account={account} accounts={accounts} amounts={amounts} />} />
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

function Balance({ account, accounts, amounts }: Omit<Props, 'onPress'>) {
  const isShown = useValue(amounts.isShown);
  const { balance } = accountAmounts(account, useValue(accounts.figures(account.id)));
  return <MaskedText>{maskAmounts(accountMoney(account, balance), isShown)}</MaskedText>;
}
