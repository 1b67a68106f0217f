import { isAccount, type MoneySource } from '../model/paymentLimits';
import { AccountRow } from '../pieces/AccountRow';
import { WalletRow } from '../pieces/WalletRow';

/** Source of the transfer. It was chosen before and is fixed here. */
export const TransferSource = ({ from }: { readonly from: MoneySource }) =>
  isAccount(from) ? <AccountRow account={from} /> : <WalletRow wallet={from} />;
