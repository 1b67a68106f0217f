import { type ReactNode, useEffect, useRef } from 'react';
import { Icon, type IconName } from '../icons/Icon';
import { moveFocus } from '../moveFocus';
import styles from './PillTabBar.module.css';

interface PillTab<Value extends string | number = string> {
  readonly value: Value;
  readonly label: string;
  readonly icon?: IconName | undefined;
}

interface Props<Value extends string | number> {
  readonly tabs: readonly PillTab<Value>[];
  readonly selected: Value;
  readonly onSelect: (value: Value) => void;
  readonly label?: string | undefined;
  /** Stays in place while the tabs scroll below it. */
  readonly end?: ReactNode;
}

/** Horizontally scrolling tabs. The selected one is always in view. */
export function PillTabBar<Value extends string | number>({ tabs, selected, onSelect, label, end }: Props<Value>) {
  const strip = useRef<HTMLDivElement>(null);
  const isPlaced = useRef(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice or other tabs, another place
  useEffect(() => {
    const element = strip.current;
    const tab = element?.querySelector<HTMLElement>('[aria-selected="true"]');
    if (!element || !tab) return;
    const middle = tab.offsetLeft + tab.offsetWidth / 2 - element.clientWidth / 2;
    element.scrollTo?.({ left: middle, behavior: isPlaced.current ? 'smooth' : 'instant' });
    isPlaced.current = true;
  }, [selected, tabs.length]);

  return (
    <div className={styles.bar} data-bar>
      <div ref={strip} className={styles.strip} role="tablist" aria-label={label} onKeyDown={(event) => moveFocus(event, '[role="tab"]')}>
        {tabs.map((tab) => (
          <button
            key={tab.value}
            type="button"
            role="tab"
            className={styles.tab}
            aria-selected={tab.value === selected}
            tabIndex={tab.value === selected ? 0 : -1}
            onClick={() => onSelect(tab.value)}
          >
            <span className={styles.pill}>
              {tab.icon && <Icon name={tab.icon} size={16} />}
              {tab.label}
            </span>
          </button>
        ))}
      </div>
      {end}
    </div>
  );
}
