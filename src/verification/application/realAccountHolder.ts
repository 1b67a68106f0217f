import type { Logger } from '../../core/log/logger';
import type { Navigation } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import { toasts } from '../../design/feedback/toasts';
import type { Analytics } from '../../platform/analytics/analytics';
import type { Countries } from '../../platform/countries/countries';
import type { UserService } from '../../session/model/userService';
import type { KYCService } from '../model/kycService';
import { needsApproval } from '../model/moneyRules';
import type { SignedCountries } from './signApplication';

type RealAccountStep = 'citizenship' | 'accountType';

type RealAccountEvent =
  | { readonly type: 'LoadRealAccountEvent' }
  | { readonly type: 'NewLiveAccountSubmittedAnalyticsEvent' }
  | ({ readonly type: 'SetAccountResidenceEvent' } & SignedCountries)
  | { readonly type: 'AccountCreatedRealAccountEvent' }
  | { readonly type: 'BackToProfileEvent' };

interface RealAccountData {
  readonly step: RealAccountStep;
  readonly countries: SignedCountries;
  /** The countries are confirmed: only support can change them. */
  readonly isSigned: boolean;
}

interface Services {
  readonly users: Pick<UserService, 'user' | 'refresh'>;
  readonly countries: Pick<Countries, 'load'>;
  readonly kyc: Pick<KYCService, 'verifyAccount'>;
  /** A user with a live account needs no other one to be verified. */
  readonly hasLiveAccount: () => boolean;
  readonly sign: (countries: SignedCountries) => Promise<void>;
  readonly navigation: Pick<Navigation, 'pop' | 'replace'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

/** Guides the user to a real account: residence, identity, account type. */
export class RealAccountHolder extends StateHolder<RealAccountEvent, RealAccountData, Services> {
  protected readonly name = 'RealAccountBloc';
  /** The identity check is not available to this user, whatever their record says. */
  #sendsDocuments = false;

  constructor(services: Services) {
    super(services, { isLoading: true }, { type: 'LoadRealAccountEvent' });
  }

  protected readonly handlers: Handlers<RealAccountEvent> = {
    LoadRealAccountEvent: async () => {
      const { users, countries, analytics } = this.services;
      // Once per visit: a retry is no new start.
      if (this.state.error === undefined) analytics.logEvent('kyc_started', { flow_initiated_from: 'profile' });
      this.change({ isLoading: true });
      await countries.load();
      const user = users.user.value ?? (await users.refresh());
      const { isSigned, residenceCountryId: id = user.countryId } = user;
      const known = { countryOfResidenceId: id, countryOfCitizenshipId: id };
      this.change({ isLoading: false, data: { step: 'citizenship', countries: known, isSigned } });
    },

    NewLiveAccountSubmittedAnalyticsEvent: () => this.services.analytics.logEvent('new_live_acct_1.0_countries_submitted'),

    SetAccountResidenceEvent: async ({ countryOfResidenceId, countryOfCitizenshipId }) => {
      const { sign, users } = this.services;
      const countries = { countryOfResidenceId, countryOfCitizenshipId };
      if (!this.state.data?.isSigned) {
        await sign(countries);
        this.changeData({ countries, isSigned: true });
      }
      await users.refresh().catch((error: unknown) => this.log.exception('The user cannot be refreshed', error, this.name));
      // If the user has left, the identity check must not appear on another page.
      if (this.isDisposed) return;
      const isStopped = await this.#isStopped();
      if (this.isDisposed) return;
      if (isStopped) this.services.navigation.pop();
      else if (this.services.hasLiveAccount()) this.#finish(true);
      else this.changeData({ step: 'accountType' });
    },

    AccountCreatedRealAccountEvent: () => this.#finish(),

    BackToProfileEvent: () => {
      const { analytics, navigation } = this.services;
      const screen_name = this.state.data?.step === 'accountType' ? 'account_type_page' : 'citizenship_page';
      analytics.logEvent('real_acc_creation_interrupted_by_user', { screen_name });
      navigation.pop();
    },
  };

  /** Opens the documents page if the user is verified by documents; otherwise the application is complete. */
  #finish(result?: boolean): void {
    const { users, navigation } = this.services;
    const user = users.user.value;
    const sendsDocuments = this.#sendsDocuments || user?.inspectionType === 'manual';
    if (needsApproval(user) && sendsDocuments) navigation.replace(routes.userVerify.location({ flow: 'kyc' }));
    else navigation.pop(result);
  }

  /** Whether the identity check ended without success. Users without a check, and those who upload documents, continue. */
  async #isStopped(): Promise<boolean> {
    const { users, kyc } = this.services;
    if (!needsApproval(users.user.value)) return false;
    try {
      const result = await kyc.verifyAccount();
      this.#sendsDocuments = result === 'legacyFallback';
      return result === 'failed' || result === 'rejected';
    } catch (error) {
      if (!this.isDisposed) toasts.fail(error);
      return true;
    }
  }
}
