import type { ReactNode } from 'react';
import { CardPager } from '../../design/paging/CardPager';
import type { TradingAccount } from '../model/account';
import { AccountCard } from './AccountCard';

interface Props {
  readonly list: readonly TradingAccount[];
  /** Undefined for the card after the accounts. */
  readonly selectedId: string | undefined;
  readonly onSelect: (account: TradingAccount | undefined) => void;
  readonly onOpenDetails: (account: TradingAccount) => void;
  readonly marginCallId?: string | undefined;
  /** The card after the accounts. */
  readonly children: ReactNode;
}

/** Swipeable account cards. */
export function AccountsCarousel({ list, selectedId, onSelect, onOpenDetails, marginCallId, children }: Props) {
  const found = list.findIndex(({ id }) => id === selectedId);
  const cards = list.map((account) => ({
    key: account.id,
    content: (
      <AccountCard
        account={account}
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
