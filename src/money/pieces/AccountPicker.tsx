import { useState } from 'react';
import { AccountSelection } from '../../accounts/list/AccountSelection';
import type { TradingAccount } from '../../accounts/model/account';
import type { AccountsService } from '../../accounts/model/accountsService';
import type { AmountVisibility } from '../../accounts/model/amountVisibility';
import { AccountRow } from './AccountRow';

interface Props {
  readonly account: TradingAccount;
  /** The accounts that the page is for. */
  readonly offered: readonly TradingAccount[];
  readonly accounts: AccountsService;
  readonly amounts: AmountVisibility;
  /** Without it the choice becomes the selected account of the app, which the page follows. */
  readonly onChoose?: ((id: string) => void) | undefined;
}

/** The account of a money page; with others to choose from, a press opens them. */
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
