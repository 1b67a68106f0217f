import type { Countries } from '../../platform/countries/countries';
import type { Country } from '../../platform/countries/country';
import type { User } from '../../session/model/user';

type Asked = Pick<User, 'isSigned' | 'countryId' | 'residenceCountryId' | 'phoneCode' | 'phone'>;

/** The user's confirmed country of residence; else that of their registration or phone number. */
export async function userCountry(
  user: Asked | undefined,
  countries: Pick<Countries, 'load' | 'byId' | 'byPhone'>,
): Promise<Country | undefined> {
  if (!user) return undefined;
  // Without the list the country is unknown, and nobody has to wait for it.
  await countries.load().catch(() => undefined);
  const id = (user.isSigned ? user.residenceCountryId : undefined) ?? user.countryId;
  return countries.byId(id) ?? countries.byPhone(`${user.phoneCode ?? ''}${user.phone ?? ''}`);
}
