import type { Navigation } from '../../../core/routing/navigation';
import { routes } from '../../../core/routing/routes';
import { LeadEndedFailure, ProhibitedCountryFailure } from './registrationFailures';

/** For errors that can only be corrected on the first page: returns there and keeps the input. */
export const beginAnew =
  ({ reset }: Pick<Navigation, 'reset'>, isMounted: { readonly current: boolean }) =>
  (error: unknown): never => {
    const isEnded = error instanceof LeadEndedFailure || error instanceof ProhibitedCountryFailure;
    if (isEnded && isMounted.current) reset(routes.registration.location());
    throw error;
  };
