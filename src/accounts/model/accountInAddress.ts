import type { TradingAccount } from './account';

/** Addresses contain the account's id; some external links contain its number. */
export const accountInAddress = (accounts: readonly TradingAccount[], idOrNumber: string): TradingAccount | undefined =>
  accounts.find(({ id }) => id === idOrNumber) ?? accounts.find(({ number }) => number === idOrNumber);
