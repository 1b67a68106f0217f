import type { HttpClient } from '../../../backend/http/httpClient';
import { as, type Refusal } from '../../../backend/http/refusals';
import { required } from '../../../core/wire/json';
import { digitsIn } from '../../../l10n/phone';
import type { RegistrationContacts, RegistrationData } from './registrationData';
import {
  LeadEndedFailure,
  ProhibitedCountryFailure,
  RegistrationEmailExistException,
  RegistrationNotFoundException,
  RegistrationPhoneExistException,
  WrongValidationSmsCodeException,
} from './registrationFailures';

const unknownContact: Refusal = { status: 404, failure: as(RegistrationNotFoundException) };
const wrongCode: Refusal = {
  status: 400,
  failure: as(WrongValidationSmsCodeException, 'validation_code_error', 'Validation code is not valid'),
};
const lostLead = as(LeadEndedFailure);
const refusedRegistrations: readonly Refusal[] = [
  { entry: 'phone_already_exists', failure: as(RegistrationPhoneExistException) },
  { entry: 'email_already_exists', failure: as(RegistrationEmailExistException) },
  { entry: 'lead_not_found', failure: lostLead },
  { entry: 'wrong_verification_code', failure: lostLead },
  {
    entry: 'country_id_prohibited',
    failure: as(ProhibitedCountryFailure, 'validation_error_country_id_prohibited', 'Country is prohibited.'),
  },
];
const unknownLead: Refusal = { status: 404, failure: lostLead };

const deviceType = 'Android';
const nothing = (): void => undefined;
const leadPath = (id: string): string => `items/${encodeURIComponent(id)}`;

const contactsOf = ({ languageCode, phone, email }: RegistrationContacts): object => ({
  languageCode,
  phone: phone.nationalNumber,
  email,
  phoneCode: phone.phoneCode,
});

export class RegistrationRequests {
  readonly #client: Pick<HttpClient, 'send'>;

  constructor(client: Pick<HttpClient, 'send'>) {
    this.#client = client;
  }

  isPhoneRegistered({ phone }: RegistrationContacts): Promise<boolean> {
    return this.#isRegistered({ phone: phone.nationalNumber, phoneCode: digitsIn(phone.phoneCode) });
  }

  isEmailRegistered({ email }: RegistrationContacts): Promise<boolean> {
    return this.#isRegistered({ email });
  }

  /** Makes the broker send a code. Resolves with the lead's id. Includes the name if it is known. */
  createLead(
    contacts: RegistrationContacts,
    { firstName, lastName }: Pick<RegistrationData, 'firstName' | 'lastName'>,
    source: string,
  ): Promise<string> {
    const body = {
      ...contactsOf(contacts),
      firstName: firstName || undefined,
      lastName: lastName || undefined,
      countryId: contacts.residence.id,
      sex: 0,
      referralCode: contacts.referralCode,
      sourceFormUrl: source,
      deviceType,
    };
    return this.#client.send({ area: 'leads', path: 'items', method: 'POST', body, bearer: 'device' }, (json) =>
      required(required(json, 'map', 'lead').leadId, 'string', 'leadId'),
    );
  }

  verifyLeadCode(leadId: string, code: string): Promise<void> {
    return this.#client.send(
      {
        area: 'leads',
        path: `${leadPath(leadId)}/verify`,
        method: 'POST',
        body: { code },
        bearer: 'device',
        retries: 1,
        refusals: [wrongCode, unknownLead],
      },
      nothing,
    );
  }

  /** The older registration sends no country here. */
  updateLeadNames({ leadId, languageCode, firstName, lastName }: RegistrationData, countryId?: number): Promise<void> {
    const body = { languageCode, firstName, lastName, countryId };
    return this.#client.send(
      { area: 'leads', path: leadPath(leadId), method: 'PUT', body, bearer: 'device', retries: 1, refusals: [unknownLead] },
      nothing,
    );
  }

  /** Resolves with the new user's id. */
  registerAccountV3(data: RegistrationData): Promise<string> {
    const { phoneCountry, residence, verificationCode } = data;
    return this.#register('v3', {
      ...this.#personOf(data),
      countryId: phoneCountry.id,
      countryOfResidenceId: residence.id,
      countryOfCitizenshipId: residence.id,
      verificationCode,
    });
  }

  /** The older registration: the code is already verified, and one country is used for everything. */
  registerAccount(data: RegistrationData): Promise<string> {
    return this.#register(undefined, { ...this.#personOf(data), countryId: data.residence.id });
  }

  #personOf(data: RegistrationData): object {
    const { firstName, lastName, password, leadId, referralCode } = data;
    return { ...contactsOf(data), firstName, lastName, password, leadId, referralCode: referralCode || undefined, deviceType };
  }

  #register(version: string | undefined, body: object): Promise<string> {
    return this.#client.send(
      {
        area: 'personal',
        path: 'registration',
        ...(version && { version }),
        method: 'POST',
        body,
        bearer: 'device',
        refusals: refusedRegistrations,
      },
      (json) => required(required(json, 'map', 'registration').accountId, 'string', 'accountId'),
    );
  }

  async #isRegistered(query: Readonly<Record<string, string>>): Promise<boolean> {
    try {
      await this.#client.send(
        { area: 'personal', path: 'registration', method: 'HEAD', query, bearer: 'device', refusals: [unknownContact] },
        nothing,
      );
      return true;
    } catch (error) {
      if (error instanceof RegistrationNotFoundException) return false;
      throw error;
    }
  }
}
