import { useState } from 'react';
import { AccountSelection } from '../../accounts/list/AccountSelection';
import type { TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { AmountVisibility } from '../../accounts/model/amountVisibility';
import { AccountRow } from './AccountRow';

interface Props {
  readonly account: TradingAccount;
  /** Accounts that are suitable for the page. */
  readonly offered: readonly TradingAccount[];
  readonly accounts: AccountsService;
  readonly amounts: AmountVisibility;
  /** By default the choice selects the account for the whole app, and the page follows. */
  readonly onChoose?: ((id: string) => void) | undefined;
}

/** The account of a money page. A press opens the list if there are others. */
export function AccountPicker({ account, offered, accounts, amounts, onChoose }: Props) {
  const [isOpen, setOpen] = useState(false);
  const hasOthers = offered.some(({ id }) => id !== account.id);
  return (
    <>
      <AccountRow account={account} accounts={accounts} amounts={amounts} onPress={hasOthers ? () => setOpen(true) : undefined} />
      <AccountSelection
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        accounts={accounts}
        amounts={amounts}
        offered={offered}
        markedId={account.id}
        onChoose={onChoose}
      />
    </>
  );
}
