import { ServiceKey } from '../../core/container';
import type { DepositStatusLink } from './depositStatusLink';

/** Opens a connection for the result of one check. The caller disposes it. */
export const OpenDepositStatusLinkKey = new ServiceKey<(inspectionId: string) => DepositStatusLink>('OpenDepositStatusLink');
