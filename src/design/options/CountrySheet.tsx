import { localeLanguageTag } from '../../l10n/locale';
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

export const countryName = ({ localName, name }: CountryChoice): string => localName || name;

/** Picks a country by name or phone code. */
export function CountrySheet<Country extends CountryChoice>({
  isOpen,
  onClose,
  countries,
  onSelect,
  title,
  isBlockedNoted,
}: Props<Country>) {
  const { t, locale } = useTexts();
  // Adds each country's name in the user's language: the broker sends only English ones.
  const regions = isOpen ? new Intl.DisplayNames([localeLanguageTag(locale)], { type: 'region', fallback: 'none' }) : undefined;
  // `DisplayNames` throws on anything but two letters, which would break the page.
  const ownName = ({ shortCode }: Country): string | undefined => (/^[A-Z]{2}$/.test(shortCode) ? regions?.of(shortCode) : undefined);
  const isBlocked = (country: Country): boolean => isBlockedNoted === true && country.blocked;
  return (
    <SearchSheet
      isOpen={isOpen}
      onClose={onClose}
      title={title ?? t('country_selection_title')}
      hint={t('registration_country_search_hint')}
      items={countries.map((country) => ({ ...country, ownName: ownName(country) }))}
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
