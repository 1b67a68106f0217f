import type { ComponentProps } from 'react';
import { isAccount, type MoneySource } from '../model/paymentLimits';
import { AccountRow } from '../pieces/AccountRow';
import { WalletRow } from '../pieces/WalletRow';

interface Props extends Pick<ComponentProps<typeof AccountRow>, 'accounts' | 'amounts'> {
  readonly from: MoneySource;
}

/** Source of the transfer. It was chosen before and is fixed here. */
export function TransferSource({ from, accounts, amounts }: Props) {
  return isAccount(from) ? (
    <AccountRow account={from} accounts={accounts} amounts={amounts} />
  ) : (
    <WalletRow wallet={from} amounts={amounts} />
  );
}
