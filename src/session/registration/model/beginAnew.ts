import type { Navigation } from '../../../core/routing/navigation';
import { routes } from '../../../core/routing/routes';
import { LeadEndedException, ProhibitedCountryException } from './registrationFailures';

/** For a refusal that only the first page can mend: leads there, where everything typed still stands. */
export const beginAnew =
  ({ reset }: Pick<Navigation, 'reset'>, isLeft: () => boolean) =>
  (error: unknown): never => {
    const isEnded = error instanceof LeadEndedException || error instanceof ProhibitedCountryException;
    if (isEnded && !isLeft()) reset(routes.registration.location());
    throw error;
  };
