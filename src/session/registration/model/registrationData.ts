import type { InternationalPhone } from '../../../l10n/phone';
import type { Country } from '../../../platform/countries/country';

/** All that somebody types to become a client, as it stands in the fields. */
export interface RegistrationInput {
  /** Two letters each; empty while no country is known. */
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

/** How the broker can reach somebody, checked and in its own form. */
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
