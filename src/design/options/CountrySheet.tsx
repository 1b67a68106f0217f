import { formatLocale } from '../../l10n/formatLocale';
import { localeLanguageTag } from '../../l10n/locale';
import { regionName } from '../../l10n/regionName';
import { useTexts } from '../../l10n/useTexts';
import { Flag } from '../icons/Flag';
import { SearchSheet } from './SearchSheet';

export interface CountryChoice {
  readonly name: string;
  readonly localName: string | undefined;
  readonly shortCode: string;
  readonly phoneCode: string;
  readonly blocked: boolean;
}

interface Props<Country extends CountryChoice> {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly countries: readonly Country[];
  readonly onSelect: (country: Country) => void;
  readonly title?: string | undefined;
  /** Greys out blocked countries and says why they cannot be chosen. */
  readonly isBlockedNoted?: boolean | undefined;
}

const featuredCodes = ['CN', 'ID', 'MY', 'TH', 'VN'];

/** In the user's language. The broker sends it in English and in the country's own language. */
export const countryName = ({ shortCode, name }: CountryChoice): string =>
  (formatLocale().language !== 'en' && regionName(shortCode)) || name;

/** Chinese names have no letters to sort by. */
const sortName = (country: CountryChoice): string => (formatLocale().language === 'zh' ? country.name : countryName(country));

function sorted<Country extends CountryChoice>(countries: readonly Country[]): Country[] {
  const { compare } = new Intl.Collator(localeLanguageTag(formatLocale()));
  return [...countries].sort((a, b) => compare(sortName(a), sortName(b)));
}

/** Picks a country by name or phone code. */
export function CountrySheet<Country extends CountryChoice>({
  isOpen,
  onClose,
  countries,
  onSelect,
  title,
  isBlockedNoted,
}: Props<Country>) {
  const { t } = useTexts();
  const isBlocked = (country: Country): boolean => isBlockedNoted === true && country.blocked;
  return (
    <SearchSheet
      isOpen={isOpen}
      onClose={onClose}
      title={title ?? t('country_selection_title')}
      hint={t('registration_country_search_hint')}
      items={isOpen ? sorted(countries).map((country) => ({ ...country, ownName: countryName(country) })) : []}
      letterOf={sortName}
      featured={featuredCodes.flatMap((code) => countries.find(({ shortCode }) => shortCode === code) ?? [])}
      row={(country) => ({
        title: countryName(country),
        start: <Flag country={country.shortCode} size={32} />,
        end: country.phoneCode && `+${country.phoneCode}`,
        ...(isBlocked(country) ? { note: t('country_picker_blocked_note') } : {}),
      })}
      isDisabled={isBlocked}
      onSelect={onSelect}
    />
  );
}
