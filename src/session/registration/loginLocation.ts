import { routes } from '../../core/routes';
import { type Country, writeCountry } from '../../platform/countries/country';

interface Known {
  readonly provider: 'phone' | 'email';
  readonly phone?: string | undefined;
  readonly phoneCountry?: Country | undefined;
  readonly email?: string | undefined;
}

/** The sign-in page, filled in with what somebody has typed to register. */
export const loginLocation = ({ provider, phone, phoneCountry, email }: Known): string =>
  routes.login.location({ loginType: provider, phone, email, countryOfResidence: phoneCountry && writeCountry(phoneCountry) });
