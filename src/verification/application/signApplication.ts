import { namedException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { as } from '../../backend/http/refusals';

const AlreadySignedFailure = namedException('AlreadySignedFailure');

/** Country ids, with the broker's field names, so that its errors can be assigned to the fields. */
export interface SignedCountries {
  readonly countryOfResidenceId: number;
  readonly countryOfCitizenshipId: number;
}

/** "Already signed" counts as success: the response to an earlier attempt may have been lost. */
export async function signApplication(client: Pick<HttpClient, 'send'>, body: SignedCountries): Promise<void> {
  const refusals = [{ status: 400, entry: 'already_signed', failure: as(AlreadySignedFailure) }];
  try {
    await client.send({ area: 'personal', path: 'sign', method: 'PUT', body, bearer: 'user', retries: 1, refusals }, () => undefined);
  } catch (error) {
    if (!(error instanceof AlreadySignedFailure)) throw error;
  }
}
