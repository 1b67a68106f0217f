import { useCallback, useContext, useState } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Icon } from '../../design/icons/Icon';
import { HiddenAmount } from '../../design/text/HiddenAmount';
import { trendOf } from '../../design/trendOf';
import { useLiveText } from '../../design/useLiveText';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { accountAmounts, currencySign, type TradingAccount } from '../model/account';
import { AccountsService } from '../model/accountsService';
import { accountMoney, accountTypeName } from '../model/accountText';
import { AmountVisibility, maskAmounts } from '../model/amountVisibility';
import type { FloatingProfit } from '../model/floatingProfit';
import { AccountMark } from './AccountMark';
import { AccountSelection } from './AccountSelection';
import styles from './ActiveAccountHeader.module.css';
import { HeaderEnd } from './headerEnd';

interface Props {
  readonly floating: FloatingProfit;
}

/** The active account with its live balance, above the trading pages. A press opens the account list. */
export function ActiveAccountHeader({ floating }: Props) {
  const { t } = useTexts();
  const account = useValue(useService(AccountsService).active);
  const [isOpen, setOpen] = useState(false);
  const end = useContext(HeaderEnd);
  return (
    <header className={styles.header} data-bar>
      {account && (
        <button type="button" className={styles.account} aria-haspopup="dialog" onClick={() => setOpen(true)}>
          <AccountMark account={account} />
          <span className={styles.lines}>
            <span className={styles.name}>
              <span dir="auto">{accountTypeName(account, t)}</span>
              <span> · {account.number}</span>
              <Icon name="chevronDown" size={16} />
            </span>
            <AccountMoney key={account.id} {...{ account, floating }} />
          </span>
        </button>
      )}
      {end}
      <AccountSelection isOpen={isOpen} onClose={() => setOpen(false)} />
    </header>
  );
}

interface MoneyProps extends Props {
  readonly account: TradingAccount;
}

/** The broker's equity, which comes every second, and the profit at the prices on screen. That one updates itself without rendering. */
function AccountMoney({ account, floating }: MoneyProps) {
  const { locale } = useTexts();
  const figures = useValue(useService(AccountsService).figures(account.id));
  const isShown = useValue(useService(AmountVisibility).isShown$);
  const { equity } = accountAmounts(account, figures);
  const text = maskAmounts(accountMoney(account, equity, { hasCents: figures?.volume.gt(0) ?? false }), isShown);
  // biome-ignore lint/correctness/useExhaustiveDependencies: amounts are written as the language has them
  const writeProfit = useCallback(
    (text: Text, element: HTMLElement) => {
      const profit = floating.read();
      text.data = profit
        ? maskAmounts(formatMoney(profit, { symbol: currencySign(account), showPlus: true, hasCents: true }), isShown)
        : '';
      element.dataset.sign = (profit && trendOf(profit)) ?? 'none';
    },
    [account, floating, isShown, locale],
  );
  return (
    <span className={styles.money}>
      <strong data-long={text.replace(/\D/g, '').length >= 9 || undefined} aria-hidden={!isShown || undefined}>
        {text}
      </strong>
      {!isShown && <HiddenAmount />}
      <small ref={useLiveText<HTMLElement>(floating.subscribe, writeProfit)} aria-hidden={!isShown || undefined} />
      {!isShown && <HiddenAmount />}
    </span>
  );
}
