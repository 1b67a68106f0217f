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

/** Sorted by name. Names are looked up once for each country, because sorting compares them thousands of times. */
function listed<Country extends CountryChoice>(countries: readonly Country[]) {
  const locale = formatLocale();
  const { compare } = new Intl.Collator(localeLanguageTag(locale));
  const named = countries.map((country) => {
    const ownName = countryName(country);
    // Chinese names have no letters to sort by.
    return { ...country, ownName, sortName: locale.language === 'zh' ? country.name : ownName };
  });
  return named.sort((a, b) => compare(a.sortName, b.sortName));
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
  const items = isOpen ? listed(countries) : [];
  const isBlocked = (country: Country): boolean => isBlockedNoted === true && country.blocked;
  return (
    <SearchSheet
      isOpen={isOpen}
      onClose={onClose}
      title={title ?? t('country_selection_title')}
      hint={t('registration_country_search_hint')}
      items={items}
      letterOf={({ sortName }) => sortName}
      featured={featuredCodes.flatMap((code) => items.find(({ shortCode }) => shortCode === code) ?? [])}
      row={(country) => ({
        title: country.ownName,
        start: <Flag country={country.shortCode} size={32} />,
        end: country.phoneCode && `+${country.phoneCode}`,
        ...(isBlocked(country) ? { note: t('country_picker_blocked_note') } : {}),
      })}
      isDisabled={isBlocked}
      onSelect={onSelect}
    />
  );
}
