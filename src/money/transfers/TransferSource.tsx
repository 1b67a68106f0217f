import { AccountsService } from '../../accounts/model/accountsService';
import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { useService } from '../../core/services';
import { isAccount, type MoneySource } from '../model/movementLimits';
import { AccountRow } from '../pieces/AccountRow';
import { WalletRow } from '../pieces/WalletRow';

/** Where the money comes from: chosen before, and not changed here. */
export function TransferSource({ from }: { readonly from: MoneySource }) {
  const accounts = useService(AccountsService);
  const amounts = useService(AmountVisibility);
  return isAccount(from) ? (
    <AccountRow account={from} accounts={accounts} amounts={amounts} />
  ) : (
    <WalletRow wallet={from} amounts={amounts} />
  );
}
