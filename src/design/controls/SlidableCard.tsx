import { type ReactNode, useRef } from 'react';
import { Icon, type IconName } from '../icons/Icon';
import styles from './SlidableCard.module.css';

interface SlideAction {
  readonly label: string;
  readonly icon: IconName;
  /** For what is switched on and off. */
  readonly isPressed?: boolean | undefined;
  readonly tone?: 'notification' | 'favorite' | 'danger' | undefined;
  readonly onPress: () => unknown;
}

interface Props {
  readonly actions: readonly SlideAction[];
  readonly children: ReactNode;
}

/** Pushed aside, the card uncovers its actions. It rests open or closed, never between. */
export function SlidableCard({ actions, children }: Props) {
  const scroller = useRef<HTMLDivElement>(null);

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

  return (
    <div ref={scroller} className={styles.scroller}>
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
              // A finger that hits what a half-open card shows did not mean it.
              if (event.detail > 0 && !isOpen()) return;
              slide(false);
              onPress();
            }}
          >
            <Icon name={icon} />
          </button>
        ))}
      </div>
      <i className={styles.end} />
    </div>
  );
}
