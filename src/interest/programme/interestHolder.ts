import type { Logger } from '../../core/log/logger';
import { type Handlers, StateHolder } from '../../core/state/stateHolder';
import type { Analytics } from '../../platform/analytics/analytics';
import type { Countries } from '../../platform/countries/countries';
import type { User } from '../../session/model/user';
import type { InterestService } from '../model/interestService';
import type { UserInterest } from '../model/userInterest';

type InterestEvent = {
  readonly type: 'LoadInterestEvent';
  /** Bypasses the cache. */
  readonly isForced: boolean;
};

interface Services {
  readonly user: Pick<User, 'id' | 'residenceCountryId'>;
  readonly interest: Pick<InterestService, 'figures'>;
  readonly countries: Pick<Countries, 'byId'>;
  readonly analytics: Pick<Analytics, 'logEvent'>;
  readonly log: Logger;
}

/** The user's earnings: cached ones first, then current ones. */
export class InterestHolder extends StateHolder<InterestEvent, UserInterest, Services> {
  protected readonly name = 'InterestHolder';
  #isViewTold = false;

  constructor(services: Services) {
    super(services, { data: services.interest.figures(services.user.id).known }, { type: 'LoadInterestEvent', isForced: false });
  }

  protected readonly handlers: Handlers<InterestEvent> = {
    LoadInterestEvent: async ({ isForced }) => {
      const figures = this.services.interest.figures(this.services.user.id);
      try {
        if (isForced) this.change({ data: await figures.ask() });
        else await this.revalidate(figures);
      } finally {
        this.#tellView();
      }
    },
  };

  /** Reported once per visit, as soon as it is known whether the user takes part. */
  #tellView(): void {
    if (this.#isViewTold) return;
    this.#isViewTold = true;
    const { user, countries, analytics } = this.services;
    const { currentTier = 0, currentCycle = 0 } = this.state.data ?? {};
    analytics.logEvent('interest_page_view', {
      COR: user.residenceCountryId === undefined ? undefined : countries.byId(user.residenceCountryId)?.name,
      is_eligible: String(currentTier >= 1 && currentCycle >= 1),
    });
  }
}
