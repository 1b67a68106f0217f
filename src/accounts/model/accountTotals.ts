import { type Decimal, zero } from '../../core/decimal';
import { type AccountFigures, accountAmounts, type TradingAccount } from './account';

export interface AccountTotal {
  readonly currency: string;
  readonly balance: Decimal;
  readonly equity: Decimal;
}

/** Live money, one total for each currency, in the order of the accounts; cents counted as such. */
export function accountTotals(
  accounts: readonly TradingAccount[],
  figuresOf: (accountId: string) => AccountFigures | undefined,
): readonly AccountTotal[] {
  const totals = new Map<string, AccountTotal>();
  for (const account of accounts) {
    if (account.isDemo) continue;
    const { balance = zero, equity = zero } = accountAmounts(account, figuresOf(account.id));
    const unit = account.type === 'cent' ? 100 : 1;
    const { currency } = account;
    const last = totals.get(currency) ?? { currency, balance: zero, equity: zero };
    totals.set(currency, { currency, balance: last.balance.plus(balance.div(unit)), equity: last.equity.plus(equity.div(unit)) });
  }
  return [...totals.values()];
}
