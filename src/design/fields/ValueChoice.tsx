import { useState } from 'react';
import { Icon } from '../icons/Icon';
import type { Option } from '../options/OptionList';
import { OptionSheet } from '../options/OptionSheet';
import styles from './ValueChoice.module.css';

interface Props<Value extends string | number> {
  readonly label: string;
  readonly options: readonly Option<Value>[];
  readonly value: Value;
  readonly onChange: (value: Value) => void;
  readonly isDisabled?: boolean | undefined;
}

/** A value within a line of text that can be changed. With a single option it is plain text. */
export function ValueChoice<Value extends string | number>({ label, options, value, onChange, isDisabled }: Props<Value>) {
  const [isOpen, setOpen] = useState(false);
  const text = options.find((option) => option.value === value)?.title;
  if (options.length < 2) return text;
  return (
    <>
      <button
        type="button"
        className={styles.value}
        aria-haspopup="dialog"
        aria-label={`${label}: ${text}`}
        disabled={isDisabled}
        onClick={() => setOpen(true)}
      >
        {text}
        <Icon name="chevronDown" size={16} />
      </button>
      <OptionSheet isOpen={isOpen} onClose={() => setOpen(false)} title={label} options={options} value={value} onChange={onChange} />
    </>
  );
}
