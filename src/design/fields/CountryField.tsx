import { useId, useState } from 'react';
import { Flag } from '../icons/Flag';
import { type CountryChoice, CountrySheet, countryName } from './CountrySheet';
import { PickField } from './PickField';

interface Props<Country extends CountryChoice> {
  readonly label: string;
  readonly value: Country | undefined;
  readonly onChange: (country: Country) => void;
  readonly countries: readonly Country[];
  readonly title?: string | undefined;
  readonly error?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  readonly isBlockedNoted?: boolean | undefined;
  readonly onFocus?: (() => void) | undefined;
  readonly onBlur?: (() => void) | undefined;
}

export function CountryField<Country extends CountryChoice>({
  label,
  value,
  onChange,
  countries,
  title,
  error,
  isDisabled,
  isBlockedNoted,
  onFocus,
  onBlur,
}: Props<Country>) {
  const id = useId();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <PickField
        id={id}
        label={label}
        text={value ? countryName(value) : ''}
        start={<Flag country={value?.shortCode} />}
        error={error}
        isDisabled={isDisabled}
        onPress={() => setOpen(true)}
        onFocus={onFocus}
        onBlur={onBlur}
      />
      <CountrySheet
        isOpen={isOpen}
        onClose={() => setOpen(false)}
        countries={countries}
        title={title ?? label}
        isBlockedNoted={isBlockedNoted}
        onSelect={onChange}
      />
    </>
  );
}
