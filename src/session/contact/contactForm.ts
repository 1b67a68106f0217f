import { useEffect, useEffectEvent } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import type { FieldBinding } from '../../design/form/useForm';
import { type PhoneNumberValue, phoneFault, phoneValueOf } from '../../l10n/phone';
import { internationalPhone } from '../../l10n/phoneFormat';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import { isEmail, normalizeEmail } from './email';
import { InvalidPhoneFailure } from './invalidPhoneFailure';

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

/** The typed phone number, unchecked. */
const numberOf = ({ phone, countryIso }: ContactValues, countries: Countries): PhoneNumberValue =>
  phoneValueOf(phone, countries.byIso(countryIso)?.phoneCode);

/** The contact in the broker's format. */
export async function loginOf(values: ContactValues, countries: Countries): Promise<string> {
  if (values.provider === 'email') return normalizeEmail(values.email);
  const phone = await internationalPhone(numberOf(values, countries));
  if (!phone) throw new InvalidPhoneFailure();
  return phone.fullNumber;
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
  const isMissing = useValue(useService(Countries).isMissing$);
  useEffect(() => {
    if (!isMissing) start();
  }, [isMissing]);
}
