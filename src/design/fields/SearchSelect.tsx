import { useId, useState } from 'react';
import { PickField } from './PickField';
import { SearchSheet } from './SearchSheet';

interface Choice {
  readonly value: string;
  readonly title: string;
}

interface Props {
  readonly label: string;
  readonly options: readonly Choice[];
  readonly value: string | undefined;
  readonly onChange: (value: string) => void;
  readonly title?: string | undefined;
  readonly error?: string | undefined;
  readonly isDisabled?: boolean | undefined;
}

const byTitle = (a: Choice, b: Choice): number => a.title.toLowerCase().localeCompare(b.title.toLowerCase());

/** A field for one of many choices, such as the banks of a country. */
export function SearchSelect({ label, options, value, onChange, title, error, isDisabled }: Props) {
  const id = useId();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <PickField
        id={id}
        label={label}
        text={options.find((option) => option.value === value)?.title ?? ''}
        error={error}
        isDisabled={isDisabled}
        onPress={() => setOpen(true)}
      />
      <SearchSheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        title={title ?? label}
        items={[...options].sort(byTitle).map(({ value: id, title: name }) => ({ id, name }))}
        row={({ name }) => ({ title: name })}
        onSelect={({ id }) => onChange(id)}
      />
    </>
  );
}
