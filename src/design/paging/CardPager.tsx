import { type ReactNode, useEffect, useRef } from 'react';
import styles from './CardPager.module.css';
import { PageDots } from './PageDots';

interface Page {
  readonly key: string;
  readonly content: ReactNode;
}

interface Props {
  readonly pages: readonly Page[];
  /** Scrolled into the centre automatically. */
  readonly selected: number;
  readonly onSelect: (index: number) => void;
  /** The last page is for adding something. */
  readonly hasTrailingDot?: boolean | undefined;
}

/** Swipeable cards. The one that stops in the centre is selected. */
export function CardPager({ pages, selected, onSelect, hasTrailingDot = false }: Props) {
  const strip = useRef<HTMLUListElement>(null);
  const settling = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isPlaced = useRef(false);
  const isTouched = useRef(false);
  /** A finger is on the cards. */
  const isHeld = useRef(false);
  const keys = pages.map(({ key }) => key).join();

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
  // biome-ignore lint/correctness/useExhaustiveDependencies: other pages move the selected one, too
  useEffect(place, [selected, keys]);
  useEffect(() => () => clearTimeout(settling.current), []);

  const settle = (): void => {
    const element = strip.current;
    if (!element || isHeld.current) return;
    // Restoring the scroll position after going back must not select a card.
    if (!isTouched.current) {
      place();
      return;
    }
    const distances = cards().map((card) => Math.abs(middleOf(card) - middleOf(element)));
    const index = distances.indexOf(Math.min(...distances));
    if (index !== selected) onSelect(index);
  };

  const settleSoon = (): void => {
    clearTimeout(settling.current);
    settling.current = setTimeout(settle, 120);
  };
  const touch = (): void => {
    isTouched.current = true;
  };
  const letGo = (): void => {
    isHeld.current = false;
    settleSoon();
  };

  return (
    <div className={styles.pager}>
      <ul
        ref={strip}
        className={styles.strip}
        onPointerDown={touch}
        onWheel={touch}
        onFocus={touch}
        onTouchStart={() => {
          isHeld.current = true;
        }}
        onTouchEnd={letGo}
        onTouchCancel={letGo}
        onScroll={settleSoon}
      >
        {pages.map(({ key, content }, index) => (
          <li key={key} aria-current={index === selected || undefined}>
            {content}
          </li>
        ))}
      </ul>
      {pages.length > 1 && (
        <PageDots
          count={hasTrailingDot ? pages.length - 1 : pages.length}
          selected={selected}
          hasTrailingDot={hasTrailingDot}
          onSelect={onSelect}
        />
      )}
    </div>
  );
}
