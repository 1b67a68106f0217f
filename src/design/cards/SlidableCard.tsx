import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Icon, type IconName } from '../icons/Icon';
import styles from './SlidableCard.module.css';

interface SlideAction {
  readonly label: string;
  readonly icon: IconName;
  /** For toggles. */
  readonly isPressed?: boolean | undefined;
  readonly tone?: 'notification' | 'favorite' | 'danger' | undefined;
  readonly onPress: () => unknown;
}

interface Props {
  readonly actions: readonly SlideAction[];
  readonly children: ReactNode;
}

/** Swiped aside, the card reveals its actions until the next touch elsewhere. It snaps open or closed. */
export function SlidableCard({ actions, children }: Props) {
  const scroller = useRef<HTMLDivElement>(null);
  const [isMoved, setMoved] = useState(false);

  const isOpen = (): boolean => {
    const element = scroller.current;
    return element !== null && Math.abs(element.scrollLeft) >= element.scrollWidth - element.clientWidth - 2;
  };
  const slide = (toOpen: boolean): void => {
    const element = scroller.current;
    if (!element) return;
    const ahead = getComputedStyle(element).direction === 'rtl' ? -1 : 1;
    element.scrollTo({ left: toOpen ? ahead * element.scrollWidth : 0, behavior: 'smooth' });
  };

  const touch = useEffectEvent(({ target }: PointerEvent) => {
    if (!(target instanceof Node && scroller.current?.contains(target))) slide(false);
  });
  useEffect(() => {
    if (!isMoved) return;
    const listen = (event: PointerEvent): void => touch(event);
    document.addEventListener('pointerdown', listen);
    return () => document.removeEventListener('pointerdown', listen);
  }, [isMoved]);

  return (
    <div ref={scroller} className={styles.scroller} onScroll={({ currentTarget }) => setMoved(currentTarget.scrollLeft !== 0)}>
      <div className={styles.card}>{children}</div>
      <div className={styles.actions}>
        {actions.map(({ label, icon, isPressed, tone = 'notification', onPress }) => (
          <button
            key={label}
            type="button"
            className={styles.action}
            data-tone={tone}
            aria-label={label}
            aria-pressed={isPressed}
            onFocus={(event) => event.currentTarget.matches(':focus-visible') && slide(true)}
            onBlur={() => slide(false)}
            onClick={(event) => {
              // Ignores taps on a half-open card: they were meant for the card.
              if (event.detail > 0 && !isOpen()) return;
              slide(false);
              onPress();
            }}
          >
            <Icon name={icon} />
          </button>
        ))}
      </div>
    </div>
  );
}
