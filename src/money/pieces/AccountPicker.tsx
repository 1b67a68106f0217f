import { useState } from 'react';
import { AccountSelection } from '../../accounts/list/AccountSelection';
import type { TradingAccount } from '../../accounts/model/account';
import { AccountRow } from './AccountRow';

interface Props {
  readonly account: TradingAccount;
  /** Accounts that are suitable for the page. */
  readonly offered: readonly TradingAccount[];
  /** By default the choice selects the account for the whole app, and the page follows. */
  readonly onChoose?: ((id: string) => void) | undefined;
}

/** The account of a money page. A press opens the list if there are others. */
export function AccountPicker({ account, offered, onChoose }: Props) {
  const [isOpen, setOpen] = useState(false);
  const hasOthers = offered.some(({ id }) => id !== account.id);
  return (
    <>
      <AccountRow account={account} onPress={hasOthers ? () => setOpen(true) : undefined} />
      <AccountSelection isOpen={isOpen} onClose={() => setOpen(false)} offered={offered} markedId={account.id} onChoose={onChoose} />
    </>
  );
}
