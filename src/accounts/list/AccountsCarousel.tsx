import type { ReactNode } from 'react';
import { CardPager } from '../../design/paging/CardPager';
import type { TradingAccount } from '../model/account';
import type { AccountsService } from '../model/accountsService';
import type { AmountVisibility } from '../model/amountVisibility';
import { AccountCard } from './AccountCard';

interface Props {
  readonly list: readonly TradingAccount[];
  /** Undefined for the card after the accounts. */
  readonly selectedId: string | undefined;
  readonly onSelect: (account: TradingAccount | undefined) => void;
  readonly onOpenDetails: (account: TradingAccount) => void;
  readonly accounts: Pick<AccountsService, 'figures'>;
  readonly amounts: Pick<AmountVisibility, 'isShown'>;
  readonly marginCallId?: string | undefined;
  /** The card after the accounts. */
  readonly children: ReactNode;
}

/** Swipeable account cards. */
export function AccountsCarousel({ list, selectedId, onSelect, onOpenDetails, accounts, amounts, marginCallId, children }: Props) {
  const found = list.findIndex(({ id }) => id === selectedId);
  const cards = list.map((account) => ({
    key: account.id,
    content: (
      <AccountCard
        account={account}
        accounts={accounts}
        amounts={amounts}
        isMarginCall={account.id === marginCallId}
        isSelected={account.id === selectedId}
        onSelect={() => onSelect(account)}
        onOpenDetails={account.isArchived ? undefined : () => onOpenDetails(account)}
      />
    ),
  }));
  return (
    <CardPager
      pages={[...cards, { key: 'new', content: children }]}
      selected={found < 0 ? list.length : found}
      onSelect={(index) => onSelect(list[index])}
      hasTrailingDot
    />
  );
}
