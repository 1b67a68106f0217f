import type { Navigation } from '../../core/navigation';
import { routes } from '../../core/routes';
import { LeadEndedException, ProhibitedCountryException } from './registrationFailures';

/** For a refusal that only the first page can mend: leads there, where everything typed still stands. */
export const beginAnew =
  ({ go }: Pick<Navigation, 'go'>) =>
  (error: unknown): never => {
    if (error instanceof LeadEndedException || error instanceof ProhibitedCountryException) go(routes.registration.location());
    throw error;
  };
