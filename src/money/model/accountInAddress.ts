import type { TradingAccount } from '../../accounts/model/account';

/** Addresses name accounts by their id; some links from outside name them by their number. */
export const accountInAddress = (accounts: readonly TradingAccount[], idOrNumber: string): TradingAccount | undefined =>
  accounts.find(({ id }) => id === idOrNumber) ?? accounts.find(({ number }) => number === idOrNumber);
