import type { TradingAccount } from '../model/account';
import { useAccountAmounts } from '../model/useAccountAmounts';
import { Amount } from './Amount';

/** The latest balance of an account. */
export const AccountBalance = ({ account }: { readonly account: TradingAccount }) => (
  <Amount of={account} value={useAccountAmounts(account).balance} />
);
