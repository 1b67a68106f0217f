import { ServiceKey } from '../../core/container';
import type { DepositStatusLink } from './depositStatusLink';

/** Listens for the outcome of one check; whoever opens the link closes it. */
export const OpenDepositStatusLinkKey = new ServiceKey<(inspectionId: string) => DepositStatusLink>('OpenDepositStatusLink');
