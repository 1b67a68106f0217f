import type { Countries } from '../../platform/countries/countries';
import type { ContactForm } from '../contact/contactForm';

/** Shows an error at the phone field before the user has left it. */
export const withPhoneError = (form: ContactForm, error: string | undefined): ContactForm => ({
  ...form,
  field: (name) => {
    const field = form.field(name);
    return name === 'phone' ? { ...field, error: field.error ?? error } : field;
  },
});

/** The likely country of a new user. None if the broker does not accept its residents. */
export async function guessServedCountry(countries: Countries): Promise<string | undefined> {
  const likely = await countries.guess();
  return likely && !countries.isProhibited(likely) ? likely.shortCode : undefined;
}
