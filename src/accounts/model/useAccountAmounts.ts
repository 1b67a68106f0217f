import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { accountAmounts, type TradingAccount } from './account';
import { AccountsService } from './accountsService';

/** The latest amounts of an account. */
export const useAccountAmounts = (account: TradingAccount) =>
  accountAmounts(account, useValue(useService(AccountsService).figures(account.id)));
