import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Texts } from '../../l10n/texts';
import type { Analytics } from '../../platform/analytics/analytics';
import type { Countries } from '../../platform/countries/countries';
import { pushWithContact } from '../contact/handedContact';
import { readContacts } from './model/readContacts';
import type { Registration } from './model/registration';
import { EmailAlreadyRegisteredFailure, PhoneAlreadyRegisteredFailure } from './model/registrationFailures';

type ContactsEvent =
  | { readonly type: 'SubmitFormEvent' }
  /** Contains only valid input. */
  | { readonly type: 'LoginRequestedEvent'; readonly provider: 'phone' | 'email'; readonly phone?: string; readonly email?: string };

interface Services {
  readonly registration: Pick<Registration, 'input' | 'lead' | 'begin'>;
  readonly countries: Pick<Countries, 'byIso'>;
  readonly texts: Pick<Texts, 'locale'>;
  readonly navigation: Pick<Navigation, 'push'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

/** First step of the registration: checks whether the contacts are new, and requests a code. */
export class ContactsHolder extends StateHolder<ContactsEvent, never, Services> {
  protected readonly name = 'RegistrationContactsBloc';

  protected readonly handlers: Handlers<ContactsEvent> = {
    SubmitFormEvent: async () => {
      const { registration, countries, texts, navigation, analytics } = this.services;
      analytics.logEvent('reg_2.0_step1_contacts_submitted');
      try {
        await registration.begin(await readContacts(registration.input, countries, texts.locale.value.language));
      } catch (error) {
        if (error instanceof PhoneAlreadyRegisteredFailure || error instanceof EmailAlreadyRegisteredFailure) {
          analytics.logEvent('reg_2.0_step1_contacts_exist');
        }
        throw error;
      }
      const { lead } = registration;
      // Without a lead the user is signed in already.
      if (!lead || this.isDisposed) return;
      void navigation.push((lead.code === undefined ? routes.registrationCode : routes.registrationName).location());
    },

    LoginRequestedEvent: ({ provider, phone, email }) => {
      const { registration, navigation } = this.services;
      const { countryIso } = registration.input;
      pushWithContact(navigation, routes.login.location({ loginType: provider }), { phone, countryIso, email });
    },
  };
}
