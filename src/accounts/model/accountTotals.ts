import { type Decimal, zero } from '../../core/decimal';
import { type AccountFigures, accountAmounts, type TradingAccount } from './account';

export interface AccountTotal {
  readonly currency: string;
  readonly balance: Decimal;
  readonly equity: Decimal;
}

/**
 * Live money, one total for each currency, in the order of the accounts; cents counted as such. Undefined while the amounts of an account
 * are unknown: without them, the money would seem to be gone.
 */
export function accountTotals(
  accounts: readonly TradingAccount[],
  figuresOf: (accountId: string) => AccountFigures | undefined,
): readonly AccountTotal[] | undefined {
  const totals = new Map<string, AccountTotal>();
  for (const account of accounts) {
    if (account.isDemo) continue;
    const { balance, equity } = accountAmounts(account, figuresOf(account.id));
    if (!balance || !equity) {
      if (account.isArchived) continue;
      return undefined;
    }
    const unit = account.type === 'cent' ? 100 : 1;
    const { currency } = account;
    const last = totals.get(currency) ?? { currency, balance: zero, equity: zero };
    totals.set(currency, { currency, balance: last.balance.plus(balance.div(unit)), equity: last.equity.plus(equity.div(unit)) });
  }
  return [...totals.values()];
}
