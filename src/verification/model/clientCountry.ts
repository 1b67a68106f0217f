import type { Countries } from '../../platform/countries/countries';
import type { Country } from '../../platform/countries/country';
import type { User } from '../../session/model/user';

type Asked = Pick<User, 'isSigned' | 'countryId' | 'residenceCountryId' | 'phoneCode' | 'phone'>;

/** Where the client lives, as far as that is confirmed; else where they signed up from, or what their phone number says. */
export async function clientCountry(
  user: Asked | undefined,
  countries: Pick<Countries, 'load' | 'byId' | 'byPhone'>,
): Promise<Country | undefined> {
  if (!user) return undefined;
  // Without the list there is no country, and nobody has to wait for one.
  await countries.load().catch(() => undefined);
  const id = (user.isSigned ? user.residenceCountryId : undefined) ?? user.countryId;
  return countries.byId(id) ?? countries.byPhone(`${user.phoneCode ?? ''}${user.phone ?? ''}`);
}
