import { SearchSheet } from '../options/SearchSheet';
import { PickField, type PickProps } from './PickField';

interface Choice {
  readonly value: string;
  readonly title: string;
}

interface Props extends PickProps {
  readonly options: readonly Choice[];
  readonly value: string | undefined;
  readonly onChange: (value: string) => void;
  /** Title above the choices, if it differs from the label. */
  readonly title?: string | undefined;
  /** For optional fields: the choice that clears the field, above the others. */
  readonly none?: string | undefined;
}

const byTitle = (a: Choice, b: Choice): number => a.title.toLowerCase().localeCompare(b.title.toLowerCase());

/** A field with a searchable list of choices, such as the banks of a country. */
export function SearchSelect({ options, value, onChange, title, none, ...field }: Props) {
  return (
    <PickField {...field} text={options.find((option) => option.value === value)?.title ?? ''}>
      {(isOpen, close) => (
        <SearchSheet
          isOpen={isOpen}
          onClose={close}
          title={title ?? field.label}
          items={[
            ...(none && value ? [{ id: '', name: none }] : []),
            ...[...options].sort(byTitle).map(({ value: id, title: name }) => ({ id, name })),
          ]}
          row={({ name }) => ({ title: name })}
          onSelect={({ id }) => onChange(id)}
        />
      )}
    </PickField>
  );
}
