import { type ReactNode, type UIEvent, useLayoutEffect, useRef, useState } from 'react';
import { ToastRoom } from '../toastPlace/ToastRoom';
import styles from './SidePages.module.css';

interface SidePage {
  readonly key: string | number;
  readonly content: ReactNode;
}

interface Props {
  readonly pages: readonly SidePage[];
  readonly selected: number;
  readonly onSelect: (index: number) => void;
  /** Replaces a page until it is selected for the first time, so that it is rendered only when needed. */
  readonly placeholder?: ReactNode;
}

/** In right-to-left text `scrollLeft` is negative. */
const shownIn = ({ scrollLeft, clientWidth }: Element): number => Math.round(Math.abs(scrollLeft) / (clientWidth || 1));

/** Pages side by side, each with its own scroll position. They change by swipe or by the tabs above. */
export function SidePages({ pages, selected, onSelect, placeholder }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  const isPlaced = useRef(false);
  /** Pages that are only passed on the way to a tab must not be selected. */
  const isTouched = useRef(false);

  useLayoutEffect(() => {
    const page = strip.current?.children[selected];
    if (!strip.current || !(page instanceof HTMLElement)) return;
    // The swipe that selected the page also scrolls to it.
    if (isTouched.current && shownIn(strip.current) === selected) return;
    isTouched.current = false;
    strip.current.scrollTo({ left: page.offsetLeft, behavior: isPlaced.current ? 'auto' : 'instant' });
  }, [selected]);
  useLayoutEffect(() => {
    isPlaced.current = true;
  }, []);

  const touch = (): void => {
    isTouched.current = true;
  };
  const scroll = ({ currentTarget }: UIEvent): void => {
    const index = shownIn(currentTarget);
    if (isTouched.current && index !== selected && pages[index]) onSelect(index);
  };

  return (
    <div ref={strip} className={styles.strip} onTouchStart={touch} onWheel={touch} onScroll={scroll}>
      {pages.map(({ key, content }, index) => (
        <div key={key} className={styles.page} role="tabpanel" inert={index !== selected} data-scroll-restoration-id={`page-${key}`}>
          <OnceSelected isSelected={index === selected} placeholder={placeholder}>
            {content}
          </OnceSelected>
          <ToastRoom />
        </div>
      ))}
    </div>
  );
}

interface OnceSelectedProps {
  readonly isSelected: boolean;
  readonly placeholder: ReactNode;
  readonly children: ReactNode;
}

function OnceSelected({ isSelected, placeholder, children }: OnceSelectedProps) {
  const [isMade, setMade] = useState(isSelected);
  if (isSelected && !isMade) setMade(true);
  return isMade ? children : placeholder;
}
