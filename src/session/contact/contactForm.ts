import { useEffect, useEffectEvent } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import type { FieldBinding } from '../../design/form/useForm';
import { type PhoneNumberValue, phoneFault, phoneValueOf } from '../../l10n/phone';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import type { Country } from '../../platform/countries/country';
import { isEmail, normalizeEmail } from './email';

/** Phone number or e-mail address of a user, as form values. */
export interface ContactValues {
  readonly provider: 'phone' | 'email';
  /** National number as typed. */
  readonly phone: string;
  /** Two letters; empty while unknown. */
  readonly countryIso: string;
  readonly email: string;
}

/** Accepts any form that contains these values. */
export interface ContactForm {
  readonly values: ContactValues;
  readonly change: (change: Partial<ContactValues>) => void;
  readonly field: (name: 'phone' | 'email') => FieldBinding<string>;
}

interface EmailErrors {
  readonly missing: string;
  readonly invalid: string;
}

const numberOf = ({ phone, countryIso }: ContactValues, countries: Countries): PhoneNumberValue =>
  phoneValueOf(phone, countries.byIso(countryIso)?.phoneCode);

/** The contact in the broker's format, and the phone's country. */
export function contactOf(values: ContactValues, countries: Countries): { readonly login: string; readonly country: Country | undefined } {
  const login = values.provider === 'phone' ? numberOf(values, countries).fullNumber : normalizeEmail(values.email);
  return { login, country: countries.byIso(values.countryIso) };
}

/** Checks only the selected contact. */
export function useContactChecks(countries: Countries, emailErrors: EmailErrors) {
  const { t } = useTexts();
  useValue(countries.list);
  return {
    phone: (_: string, values: ContactValues): string | undefined => {
      const fault = values.provider === 'phone' ? phoneFault(numberOf(values, countries)) : undefined;
      return fault && t(fault);
    },
    email: (typed: string, { provider }: ContactValues): string | undefined => {
      if (provider !== 'email' || isEmail(normalizeEmail(typed))) return undefined;
      return normalizeEmail(typed) ? emailErrors.invalid : emailErrors.missing;
    },
  };
}

/** Fills in the likely country, unless the user has chosen one meanwhile. */
export function useLikelyCountry({ values, change }: ContactForm, find: () => Promise<string | undefined>): void {
  const fill = useEffectEvent((countryIso: string | undefined) => {
    if (countryIso && !values.countryIso) change({ countryIso });
  });
  const start = useEffectEvent(() => {
    if (!values.countryIso) find().then(fill, () => undefined);
  });
  // Runs again when the countries have been loaded after a failure.
  const isMissing = useValue(useService(Countries).isMissing);
  useEffect(() => {
    if (!isMissing) start();
  }, [isMissing]);
}
