import { Flag } from '../icons/Flag';
import { type CountryChoice, CountrySheet, countryName } from '../options/CountrySheet';
import { PickField, type PickProps } from './PickField';

interface Props<Country extends CountryChoice> extends PickProps {
  readonly value: Country | undefined;
  readonly onChange: (country: Country) => void;
  readonly countries: readonly Country[];
  /** Title above the countries, if it differs from the label. */
  readonly title?: string | undefined;
  readonly isBlockedNoted?: boolean | undefined;
}

export function CountryField<Country extends CountryChoice>({
  value,
  onChange,
  countries,
  title,
  isBlockedNoted,
  ...field
}: Props<Country>) {
  return (
    <PickField {...field} text={value ? countryName(value) : ''} start={<Flag country={value?.shortCode} />}>
      {(isOpen, close) => (
        <CountrySheet
          isOpen={isOpen}
          onClose={close}
          countries={countries}
          title={title ?? field.label}
          isBlockedNoted={isBlockedNoted}
          onSelect={onChange}
        />
      )}
    </PickField>
  );
}
