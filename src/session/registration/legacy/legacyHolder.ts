import type { Logger } from '../../../core/log/logger';
import type { Navigation } from '../../../core/routing/navigation';
import { routes } from '../../../core/routing/routes';
import { type Handlers, StateHolder } from '../../../core/state/stateHolder';
import type { Texts } from '../../../l10n/texts';
import type { Analytics } from '../../../platform/analytics/analytics';
import type { Countries } from '../../../platform/countries/countries';
import type { LoginInputCache } from '../../login/loginInputCache';
import { readContacts } from '../model/readContacts';
import type { Registration } from '../model/registration';
import {
  AccountCreatedFailure,
  EmailAlreadyRegisteredFailure,
  LeadEndedFailure,
  PhoneAlreadyRegisteredFailure,
  ProhibitedCountryFailure,
} from '../model/registrationFailures';

type Page = 'buildPhonePassPage' | 'buildSMSCodePage' | 'buildNamePage';

type LegacyEvent =
  | { readonly type: 'CreateLeadEvent' }
  | { readonly type: 'PageChanged'; readonly page: Page }
  | { readonly type: 'Finish' }
  | { readonly type: 'ClearError' }
  | { readonly type: 'LogIn' };

/** A contact that already has an account, formatted for display. */
export interface TakenContact {
  readonly kind: 'phone' | 'email';
  readonly text: string;
}

interface LegacyData {
  readonly page: Page;
  readonly taken: TakenContact | undefined;
}

interface Services {
  readonly registration: Pick<Registration, 'input' | 'lead' | 'begin' | 'storeNames' | 'complete'>;
  readonly countries: Pick<Countries, 'byIso'>;
  readonly texts: Pick<Texts, 'locale'>;
  readonly cache: LoginInputCache;
  /** Whether the sign-in page replaces this one. */
  readonly isReplaced: () => boolean;
  readonly navigation: Pick<Navigation, 'push' | 'replace'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

/** The older registration: the same steps on one page, with the password first and the name last. */
export class LegacyHolder extends StateHolder<LegacyEvent, LegacyData, Services> {
  protected readonly name = 'RegistrationBloc';
  protected override readonly eventSuffix = 'RegistrationEvent';

  constructor(services: Services) {
    super(services, { data: { page: 'buildPhonePassPage', taken: undefined } });
  }

  protected readonly handlers: Handlers<LegacyEvent> = {
    CreateLeadEvent: async () => {
      const { registration, countries, texts, analytics } = this.services;
      analytics.logEvent('reg_1.0_step1_contacts_submitted');
      // One country for phone and residence.
      const contacts = await readContacts({ ...registration.input, residenceIso: '' }, countries, texts.locale.value.language);
      try {
        await registration.begin(contacts);
        // Without a lead the user is signed in already.
        if (registration.lead) this.changeData({ page: 'buildSMSCodePage' });
      } catch (error) {
        if (error instanceof PhoneAlreadyRegisteredFailure) this.#refuse({ kind: 'phone', text: contacts.phone.text });
        else if (error instanceof EmailAlreadyRegisteredFailure) this.#refuse({ kind: 'email', text: contacts.email });
        else throw error;
      }
    },

    PageChanged: ({ page }) => this.changeData({ page }),

    Finish: async () => {
      const { registration } = this.services;
      try {
        await registration.storeNames('onePage');
        await registration.complete('onePage');
      } catch (error) {
        const { phone, email = '' } = registration.lead?.contacts ?? {};
        if (error instanceof PhoneAlreadyRegisteredFailure) return this.changeData({ taken: { kind: 'phone', text: phone?.text ?? '' } });
        if (error instanceof EmailAlreadyRegisteredFailure) return this.changeData({ taken: { kind: 'email', text: email } });
        // The message stays on screen.
        if (error instanceof AccountCreatedFailure) await this.add({ type: 'LogIn' });
        if (error instanceof LeadEndedFailure || error instanceof ProhibitedCountryFailure) {
          this.changeData({ page: 'buildPhonePassPage' });
        }
        throw error;
      }
    },

    ClearError: () => this.changeData({ taken: undefined }),

    LogIn: () => {
      const { registration, cache, isReplaced, navigation } = this.services;
      const { phone, countryIso, email } = registration.input;
      const provider = this.state.data?.taken?.kind ?? 'phone';
      cache.keep({ provider, phone, countryIso, email });
      const login = routes.login.location({ loginType: provider });
      if (isReplaced()) navigation.replace(login);
      else void navigation.push(login);
    },
  };

  #refuse(taken: TakenContact): void {
    this.services.analytics.logEvent('reg_1.0_step1_contacts_exist');
    this.changeData({ taken });
  }
}
