import { drafts } from '../../design/form/drafts';
import type { ContactValues } from '../contact/contactForm';

interface TypedContact extends ContactValues {
  /** Query of the sign-in page: another link may bring another contact. */
  readonly link: string;
}

const name = 'login';
/** Not a page: the input also returns when the sign-in page is opened again. */
const place = 'login';

/** Last input on the sign-in page, also after a reload. Never contains the password. */
export class LoginInputCache {
  #typed = drafts.read(name, place) as TypedContact | undefined;

  get typed(): TypedContact | undefined {
    return this.#typed;
  }

  keep({ provider, phone, countryIso, email }: ContactValues): void {
    this.#typed = { provider, phone, countryIso, email, link: location.search };
    drafts.write(name, this.#typed, place);
  }

  clear(): void {
    this.#typed = undefined;
    drafts.clear(name, place);
  }
}
