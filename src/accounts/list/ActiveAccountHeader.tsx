import { useContext, useState } from 'react';
import { useValue } from '../../core/useHolder';
import { Icon } from '../../design/icons/Icon';
import { trendOf } from '../../design/trendOf';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { accountAmounts, currencySign, type TradingAccount } from '../model/account';
import type { AccountsService } from '../model/accountsService';
import { accountMoney, accountTypeName } from '../model/accountText';
import { type AmountVisibility, maskAmounts } from '../model/amountVisibility';
import { AccountMark } from './AccountMark';
import { AccountSelection } from './AccountSelection';
import styles from './ActiveAccountHeader.module.css';
import { HeaderEnd } from './headerEnd';

interface Props {
  readonly accounts: AccountsService;
  readonly amounts: AmountVisibility;
}

/** The selected account with its moving money, over the trading pages. A press lets the client choose another one. */
export function ActiveAccountHeader({ accounts, amounts }: Props) {
  const { t } = useTexts();
  const account = useValue(accounts.active);
  const [isOpen, setOpen] = useState(false);
  const end = useContext(HeaderEnd);
  return (
    <header className={styles.header} data-bar>
      {account && (
        <button type="button" className={styles.account} aria-haspopup="dialog" onClick={() => setOpen(true)}>
          <AccountMark account={account} />
          <span className={styles.who}>
            <strong dir="auto">{accountTypeName(account, t)}</strong>
            <small>{account.number}</small>
          </span>
          <AccountMoney key={account.id} account={account} accounts={accounts} amounts={amounts} />
          <Icon name="chevronDown" size={20} />
        </button>
      )}
      {end}
      <AccountSelection isOpen={isOpen} onClose={() => setOpen(false)} accounts={accounts} amounts={amounts} />
    </header>
  );
}

interface MoneyProps extends Props {
  readonly account: TradingAccount;
}

/** Renders every second; nothing around it does. */
function AccountMoney({ account, accounts, amounts }: MoneyProps) {
  const figures = useValue(accounts.figures(account.id));
  const isShown = useValue(amounts.isShown);
  const { balance, equity } = accountAmounts(account, figures);
  const profit = figures?.volume.gt(0) && balance && equity ? equity.minus(balance) : undefined;
  return (
    <span className={styles.money}>
      <strong>{maskAmounts(accountMoney(account, equity), isShown)}</strong>
      {profit && (
        <small data-sign={trendOf(profit)}>
          {maskAmounts(formatMoney(profit, { symbol: currencySign(account), showPlus: true }), isShown)}
        </small>
      )}
    </span>
  );
}
