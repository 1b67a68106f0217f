import { namedException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { as } from '../../backend/http/refusals';

const AlreadySignedException = namedException('AlreadySignedException');

/** Ids of countries, named as the broker names them, so that it can tell what is wrong with each. */
export interface SignedCountries {
  readonly countryOfResidenceId: number;
  readonly countryOfCitizenshipId: number;
}

/** Signed before, perhaps with an answer that was lost: that is what was wanted. */
export async function signApplication(client: Pick<HttpClient, 'send'>, body: SignedCountries): Promise<void> {
  const refusals = [{ status: 400, entry: 'already_signed', failure: as(AlreadySignedException) }];
  try {
    await client.send({ area: 'personal', path: 'sign', method: 'PUT', body, bearer: 'user', refusals }, () => undefined);
  } catch (error) {
    if (!(error instanceof AlreadySignedException)) throw error;
  }
}
