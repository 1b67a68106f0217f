import { useService } from '../../core/services';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import { useContactChecks } from '../contact/contactForm';
import { passwordFault } from '../pieces/passwordRules';
import { nameFault } from './model/nameRules';
import type { RegistrationInput } from './model/registrationData';
import { useRegistration } from './useRegistration';

type ChosenCountries = Pick<RegistrationInput, 'countryIso'> & Partial<RegistrationInput>;

/** Field checks of the registration, for both of its layouts. */
export function useRegistrationChecks() {
  const registration = useRegistration();
  const countries = useService(Countries);
  const { t } = useTexts();
  const contact = useContactChecks(countries, { missing: t('registration_email_required'), invalid: t('registration_email_invalid') });

  const name = (part: 'firstname' | 'lastname') => (typed: string) => {
    const fault = nameFault(typed);
    if (fault === undefined) return undefined;
    return fault === 'unreal' ? t('registration_first_letter_restricted') : t(`registration_${part}_${fault}`);
  };

  const unserved = (iso: string): string | undefined => {
    const country = countries.byIso(iso);
    const isRefused = country && (countries.isProhibited(country) || country.shortCode === registration.refusedCountryIso);
    return isRefused ? t('country_picker_blocked_note') : undefined;
  };
  /** Reported only once if both fields have the same country. */
  const phoneCountry = ({ countryIso, residenceIso }: ChosenCountries): string | undefined =>
    countryIso === residenceIso ? undefined : unserved(countryIso);

  return {
    residenceIso: (iso: string) => (countries.byIso(iso) ? unserved(iso) : t('country_selection_title')),
    phoneCountry,
    phone: (phone: string, chosen: ChosenCountries) =>
      phoneCountry(chosen) ?? contact.phone(phone, { provider: 'phone', phone, countryIso: chosen.countryIso, email: '' }),
    email: (email: string) => contact.email(email, { provider: 'email', phone: '', countryIso: '', email }),
    firstName: name('firstname'),
    lastName: name('lastname'),
    password: (typed: string) => passwordFault(typed, t),
  };
}
