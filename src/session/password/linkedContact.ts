import { isEmail } from '../contact/email';
import type { ConfirmationCodeProvider } from './passwordRequests';

const phone = /^\d{5,15}$/;
/** Quoted names may contain whole sentences. */
const unquoted = /^[^\s"]+$/;

/** The contact in a link, unless it is another text: anybody may send links, and the page shows it as the broker's own words. */
export function linkedContact(provider: ConfirmationCodeProvider, value = ''): string | undefined {
  const isContact = provider === 'phone' ? phone.test(value) : unquoted.test(value) && isEmail(value);
  return isContact ? value : undefined;
}
