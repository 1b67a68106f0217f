import type { ReactNode } from 'react';
import { Icon } from '../icons/Icon';
import { moveFocus } from '../moveFocus';
import styles from './OptionList.module.css';

export interface Option<Value extends string | number = string> {
  readonly value: Value;
  readonly title: string;
  /** Language of the title, if it is another one. */
  readonly lang?: string | undefined;
  readonly subtitle?: string | undefined;
  readonly start?: ReactNode;
  readonly end?: ReactNode;
  readonly isDisabled?: boolean | undefined;
}

interface Props<Value extends string | number> {
  readonly options: readonly Option<Value>[];
  readonly value: Value | undefined;
  readonly onSelect: (value: Value) => void;
  readonly label?: string | undefined;
}

/** A list in which one option is selected. */
export function OptionList<Value extends string | number>({ options, value, onSelect, label }: Props<Value>) {
  const hasChoice = options.some((option) => option.value === value);
  return (
    <div
      className={styles.list}
      role="listbox"
      tabIndex={-1}
      aria-label={label}
      onKeyDown={(event) => moveFocus(event, '[role="option"]:not(:disabled)')}
    >
      {options.map((option, index) => (
        <button
          key={option.value}
          type="button"
          role="option"
          className={styles.option}
          aria-selected={option.value === value}
          tabIndex={(hasChoice ? option.value === value : index === 0) ? 0 : -1}
          disabled={option.isDisabled}
          onClick={() => onSelect(option.value)}
        >
          {option.start}
          <span className={styles.texts}>
            <span className={styles.title} lang={option.lang}>
              {option.title}
            </span>
            {option.subtitle && <span className={styles.subtitle}>{option.subtitle}</span>}
          </span>
          {option.end}
          <span className={styles.mark}>{option.value === value && <Icon name="checkCircleFilled" size={24} />}</span>
        </button>
      ))}
    </div>
  );
}
