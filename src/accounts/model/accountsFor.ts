import type { AccountAction, TradingAccount } from './account';

type AccountsPurpose = 'all' | 'currentAccount' | 'deposit' | 'withdraw' | 'transfer' | 'transferInternal';

const neededActions: Partial<Record<AccountsPurpose, AccountAction>> = {
  deposit: 'createDeposit',
  withdraw: 'createWithdrawal',
  transfer: 'createInternalTransfer',
  transferInternal: 'createInternalTransfer',
};

export const allows = ({ isArchived, actions }: TradingAccount, action: AccountAction): boolean => !isArchived && actions.includes(action);

/** The accounts that a page offers for its purpose, in their order. */
export function accountsFor(
  purpose: AccountsPurpose,
  accounts: readonly TradingAccount[],
  activeId: string | undefined,
): readonly TradingAccount[] {
  if (purpose === 'all') return accounts;
  if (purpose === 'currentAccount') return accounts.filter(({ id }) => id === activeId);
  const action = neededActions[purpose];
  return accounts.filter((account) => action !== undefined && allows(account, action));
}
