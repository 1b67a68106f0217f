import type { ReactNode } from 'react';
import { Icon, type IconName } from '../icons/Icon';
import { moveFocus } from '../moveFocus';
import styles from './PillTabBar.module.css';
import { useSelectedInView } from './useSelectedInView';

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
  const strip = useSelectedInView<HTMLDivElement>(selected, tabs.length);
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
