import { type FocusEvent, type ReactNode, useEffect, useRef } from 'react';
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

/**
 * Swipeable cards. A swipe selects the next one as soon as it is the one in view, because what stands below belongs to it. The focus
 * may scroll the cards, but selects none.
 */
export function CardPager({ pages, selected, onSelect, hasTrailingDot = false }: Props) {
  const strip = useRef<HTMLUListElement>(null);
  const settling = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isPlaced = useRef(false);
  /** The user moves the cards, as opposed to the focus, the browser or this component. */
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
    // A swipe comes to rest by itself.
    if (!element || !card || isHeld.current || (isTouched.current && settling.current !== undefined)) return;
    isTouched.current = false;
    const left = element.scrollLeft + middleOf(card) - middleOf(element);
    if (Math.abs(left - element.scrollLeft) > 1) element.scrollTo({ left, behavior: isPlaced.current ? 'smooth' : 'instant' });
    isPlaced.current = true;
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: other pages move the selected one, too
  useEffect(place, [selected, keys]);
  useEffect(() => () => clearTimeout(settling.current), []);

  const settle = (): void => {
    settling.current = undefined;
    // The browser has restored the scroll position after going back, or the focus has left the cards.
    if (!strip.current?.querySelector(':focus-visible')) place();
  };
  const follow = (): void => {
    const element = strip.current;
    if (!element) return;
    clearTimeout(settling.current);
    settling.current = setTimeout(settle, 120);
    if (!isTouched.current || isHeld.current) return;
    const distances = cards().map((card) => Math.abs(middleOf(card) - middleOf(element)));
    const index = distances.indexOf(Math.min(...distances));
    if (index !== selected) onSelect(index);
  };
  const touch = (): void => {
    isTouched.current = true;
  };
  const letGo = (): void => {
    isHeld.current = false;
    follow();
  };
  const leave = ({ currentTarget, relatedTarget }: FocusEvent): void => {
    if (!isTouched.current && !currentTarget.contains(relatedTarget)) follow();
  };

  return (
    <div className={styles.pager}>
      <ul
        ref={strip}
        className={styles.strip}
        onPointerDown={touch}
        onWheel={touch}
        onFocus={({ target }) => {
          if (target.matches(':focus-visible')) isTouched.current = false;
        }}
        onBlur={leave}
        onTouchStart={() => {
          isHeld.current = true;
        }}
        onTouchEnd={letGo}
        onTouchCancel={letGo}
        onScroll={follow}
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
          onSelect={(index) => {
            isTouched.current = false;
            onSelect(index);
          }}
        />
      )}
    </div>
  );
}
