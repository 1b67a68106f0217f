import type { InternationalPhone } from '../../../l10n/phone';
import type { Country } from '../../../platform/countries/country';

/** Input of all registration steps. */
export interface RegistrationInput {
  /** Two letters; empty while unknown. */
  readonly residenceIso: string;
  readonly countryIso: string;
  /** National number as typed. */
  readonly phone: string;
  readonly email: string;
  readonly referralCode: string;
  readonly isAccepted: boolean;
  readonly firstName: string;
  readonly lastName: string;
  readonly password: string;
}

/** Validated contacts in the broker's format. */
export interface RegistrationContacts {
  readonly languageCode: string;
  readonly residence: Country;
  readonly phoneCountry: Country;
  readonly phone: InternationalPhone;
  readonly email: string;
  readonly referralCode: string;
}

export interface RegistrationData extends RegistrationContacts {
  readonly leadId: string;
  readonly verificationCode: string;
  readonly firstName: string;
  readonly lastName: string;
  readonly password: string;
}
