import { useId, useState } from 'react';
import type { Option } from './OptionList';
import { OptionSheet } from './OptionSheet';
import { PickField } from './PickField';

interface Props<Value extends string | number> {
  readonly label: string;
  readonly options: readonly Option<Value>[];
  readonly value: Value | undefined;
  readonly onChange: (value: Value) => void;
  readonly error?: string | undefined;
  readonly hint?: string | undefined;
  readonly isDisabled?: boolean | undefined;
}

/** A field whose choices open in a sheet. */
export function Select<Value extends string | number>({ label, options, value, onChange, error, hint, isDisabled }: Props<Value>) {
  const id = useId();
  const [isOpen, setOpen] = useState(false);
  const chosen = options.find((option) => option.value === value);
  return (
    <>
      <PickField
        id={id}
        label={label}
        text={chosen?.title ?? ''}
        start={chosen?.start}
        error={error}
        hint={hint}
        isDisabled={isDisabled}
        onPress={() => setOpen(true)}
      />
      <OptionSheet isOpen={isOpen} onClose={() => setOpen(false)} title={label} options={options} value={value} onChange={onChange} />
    </>
  );
}
