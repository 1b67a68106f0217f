import { useEffect } from 'react';
import type { CachedQuery } from '../../backend/storage/cachedQuery';
import { useService } from '../../core/services';
import { Analytics } from '../../platform/analytics/analytics';
import { Countries } from '../../platform/countries/countries';
import type { UserInterest } from '../model/userInterest';

/** Reports the visit to analytics, as soon as it is known whether the user takes part. */
export function useViewReport(figures: CachedQuery<UserInterest>, countryId: number | undefined): void {
  const analytics = useService(Analytics);
  const countries = useService(Countries);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once per visit
  useEffect(() => {
    void figures.load().then(() => {
      const { currentTier = 0, currentCycle = 0 } = figures.known ?? {};
      analytics.logEvent('interest_page_view', {
        COR: countryId === undefined ? undefined : countries.byId(countryId)?.name,
        is_eligible: String(currentTier >= 1 && currentCycle >= 1),
      });
    });
  }, []);
}
