import { phoneValueOf } from '../../../l10n/phone';
import { internationalPhone } from '../../../l10n/phoneFormat';
import type { Countries } from '../../../platform/countries/countries';
import { normalizeEmail } from '../../contact/email';
import { InvalidPhoneFailure } from '../../contact/invalidPhoneFailure';
import type { RegistrationContacts, RegistrationInput } from './registrationData';

/** Converts the input into the broker's format. */
export async function readContacts(
  { residenceIso, countryIso, phone: typed, email, referralCode }: RegistrationInput,
  countries: Pick<Countries, 'byIso'>,
  languageCode: string,
): Promise<RegistrationContacts> {
  const phoneCountry = countries.byIso(countryIso);
  const residence = countries.byIso(residenceIso) ?? phoneCountry;
  const phone = phoneCountry && (await internationalPhone(phoneValueOf(typed, phoneCountry.phoneCode)));
  if (!residence || !phoneCountry || !phone) throw new InvalidPhoneFailure();
  return { languageCode, residence, phoneCountry, phone, email: normalizeEmail(email), referralCode: referralCode.trim() };
}
