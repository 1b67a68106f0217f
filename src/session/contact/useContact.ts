import { useEffect } from 'react';
import { useValue } from '../../core/useHolder';
import { useValidation, type Validation } from '../../design/fields/useValidation';
import { type PhoneNumberValue, phoneFault, phoneValueOf } from '../../l10n/phone';
import { useTexts } from '../../l10n/useTexts';
import type { Countries } from '../../platform/countries/countries';
import type { Country } from '../../platform/countries/country';
import { isEmail, normalizeEmail } from './email';

/** The phone number or the e-mail address by which the broker knows a client. */
interface Contact {
  readonly provider: 'phone' | 'email';
  /** National number as typed. */
  readonly phone: string;
  /** Two letters; empty while no country is known. */
  readonly countryIso: string;
  readonly email: string;
}

interface EmailErrors {
  readonly missing: string;
  readonly invalid: string;
}

export interface CheckedContact extends Validation {
  readonly contact: Contact;
  readonly number: PhoneNumberValue;
  readonly country: Country | undefined;
  /** As the broker wants it. */
  readonly value: string;
}

export function useContact(contact: Contact, countries: Countries, emailErrors: EmailErrors): CheckedContact {
  const { t } = useTexts();
  useValue(countries.list);
  useEffect(() => {
    // The field itself offers another try.
    countries.load().catch(() => undefined);
  }, [countries]);
  const country = countries.byIso(contact.countryIso);
  const number = phoneValueOf(contact.phone, country?.phoneCode);
  const address = normalizeEmail(contact.email);
  const phone = useValidation(number, (value) => {
    const fault = phoneFault(value);
    return fault && t(fault);
  });
  const email = useValidation(address, (value) => (isEmail(value) ? undefined : value ? emailErrors.invalid : emailErrors.missing));
  return contact.provider === 'phone'
    ? { contact, number, country, value: number.fullNumber, ...phone }
    : { contact, number, country, value: address, ...email };
}
