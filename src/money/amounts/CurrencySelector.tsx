import { useState } from 'react';
import { Icon } from '../../design/icons/Icon';
import { OptionSheet } from '../../design/options/OptionSheet';
import { CurrencyFlag } from './CurrencyFlag';
import { CurrencyMark } from './CurrencyMark';
import styles from './CurrencySelector.module.css';

interface Props {
  readonly label: string;
  readonly codes: readonly string[];
  readonly value: string;
  readonly onChange: (code: string) => void;
  readonly isDisabled?: boolean | undefined;
}

/** Currency at the end of an amount. Plain text if there is only one. */
export function CurrencySelector({ label, codes, value, onChange, isDisabled }: Props) {
  const [isOpen, setOpen] = useState(false);
  if (codes.every((code) => code === value)) return <CurrencyMark code={value} />;
  return (
    <>
      <button
        type="button"
        className={styles.pill}
        aria-haspopup="dialog"
        aria-label={`${label} ${value}`}
        disabled={isDisabled}
        onClick={() => setOpen(true)}
      >
        <CurrencyMark code={value} />
        <Icon name="chevronDown" size={16} />
      </button>
      <OptionSheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        title={label}
        options={codes.map((code) => ({
          value: code,
          title: code,
          start: (
            <span className={styles.flag}>
              <CurrencyFlag code={code} size={28} />
            </span>
          ),
        }))}
        value={value}
        onChange={(code) => code !== value && onChange(code)}
      />
    </>
  );
}
