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

/** A person who is registering. The broker sends the code to their contacts. */
export interface Lead {
  readonly contacts: RegistrationContacts;
  readonly id: string;
  readonly sentAt: number;
  /** Number of wrong attempts at its code. */
  readonly wrongCodes?: number | undefined;
  /** Set once the broker has accepted the code. */
  readonly code?: string;
  readonly isNamed?: boolean;
  /** Expired: the contacts have to be verified again. */
  readonly isOver?: boolean;
  /** From before a reload, when the user may have left to look up the code. */
  readonly isRestored?: boolean;
}
