import { useId, useState } from 'react';
import { PickField } from './PickField';
import { SearchSheet } from './SearchSheet';

interface Props {
  readonly label: string;
  readonly options: readonly string[];
  readonly value: string | undefined;
  readonly onChange: (value: string) => void;
  readonly title?: string | undefined;
  readonly error?: string | undefined;
  readonly isDisabled?: boolean | undefined;
}

const byText = (a: string, b: string): number => (a.toLowerCase() < b.toLowerCase() ? -1 : 1);

/** A field for one of many texts, such as the banks of a country. */
export function SearchSelect({ label, options, value, onChange, title, error, isDisabled }: Props) {
  const id = useId();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <PickField id={id} label={label} text={value ?? ''} error={error} isDisabled={isDisabled} onPress={() => setOpen(true)} />
      <SearchSheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        title={title ?? label}
        items={[...options].sort(byText).map((name) => ({ name }))}
        row={({ name }) => ({ title: name })}
        onSelect={({ name }) => onChange(name)}
      />
    </>
  );
}
