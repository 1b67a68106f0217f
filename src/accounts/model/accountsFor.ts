import type { AccountAction, TradingAccount } from './account';

const neededActions = {
  deposit: 'createDeposit',
  withdraw: 'createWithdrawal',
  transfer: 'createInternalTransfer',
} as const satisfies Readonly<Record<string, AccountAction>>;

export const allows = ({ isArchived, actions }: TradingAccount, action: AccountAction): boolean => !isArchived && actions.includes(action);

/** The accounts that a money page offers, in their order. */
export const accountsFor = (purpose: keyof typeof neededActions, accounts: readonly TradingAccount[]): readonly TradingAccount[] =>
  accounts.filter((account) => allows(account, neededActions[purpose]));
