import { type ReactNode, useEffect, useRef } from 'react';
import { PageDots } from '../../design/controls/PageDots';
import type { TradingAccount } from '../model/account';
import type { AccountsService } from '../model/accountsService';
import type { AmountVisibility } from '../model/amountVisibility';
import { AccountCard } from './AccountCard';
import styles from './AccountsCarousel.module.css';

interface Props {
  readonly list: readonly TradingAccount[];
  /** Undefined stands for the card after the accounts. */
  readonly selectedId: string | undefined;
  readonly onSelect: (account: TradingAccount | undefined) => void;
  readonly accounts: Pick<AccountsService, 'figures'>;
  readonly amounts: Pick<AmountVisibility, 'isShown'>;
  readonly marginCallId?: string | undefined;
  /** The card after the accounts. */
  readonly children: ReactNode;
}

/** Cards to swipe through: the one that comes to rest in the middle is chosen. */
export function AccountsCarousel({ list, selectedId, onSelect, accounts, amounts, marginCallId, children }: Props) {
  const strip = useRef<HTMLUListElement>(null);
  const settling = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isPlaced = useRef(false);
  const isTouched = useRef(false);
  const found = list.findIndex(({ id }) => id === selectedId);
  const selected = found < 0 ? list.length : found;

  const cards = (): HTMLElement[] => [...(strip.current?.children ?? [])].filter((each) => each instanceof HTMLElement);
  const middleOf = (element: HTMLElement): number => {
    const { left, width } = element.getBoundingClientRect();
    return left + width / 2;
  };

  const place = (): void => {
    const element = strip.current;
    const card = cards()[selected];
    if (!element || !card) return;
    const left = element.scrollLeft + middleOf(card) - middleOf(element);
    if (Math.abs(left - element.scrollLeft) > 1) element.scrollTo({ left, behavior: isPlaced.current ? 'smooth' : 'instant' });
    isPlaced.current = true;
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list moves the selected card, too
  useEffect(place, [selected, list]);
  useEffect(() => () => clearTimeout(settling.current), []);

  const settle = (): void => {
    const element = strip.current;
    if (!element) return;
    // The way back to this page restores where the strip once stood: that chooses no account.
    if (!isTouched.current) {
      place();
      return;
    }
    const distances = cards().map((card) => Math.abs(middleOf(card) - middleOf(element)));
    const account = list[distances.indexOf(Math.min(...distances))];
    if (account?.id !== selectedId) onSelect(account);
  };

  const touch = (): void => {
    isTouched.current = true;
  };

  return (
    <div className={styles.carousel}>
      <ul
        ref={strip}
        className={styles.strip}
        onPointerDown={touch}
        onWheel={touch}
        onFocus={touch}
        onScroll={() => {
          clearTimeout(settling.current);
          settling.current = setTimeout(settle, 120);
        }}
      >
        {list.map((account) => (
          <li key={account.id} aria-current={account.id === selectedId || undefined}>
            <AccountCard account={account} accounts={accounts} amounts={amounts} isMarginCall={account.id === marginCallId} />
          </li>
        ))}
        <li>{children}</li>
      </ul>
      {list.length > 0 && <PageDots count={list.length} selected={selected} hasTrailingDot />}
    </div>
  );
}
