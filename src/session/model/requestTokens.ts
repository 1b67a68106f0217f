import { HttpsException } from '../../backend/http/failures';
import { retry } from '../../core/async/retry';
import type { SessionRequests } from './sessionRequests';
import type { TokenPair } from './tokens';

/** A new user may be unknown for a moment. */
const isTransient = (error: unknown): boolean =>
  error instanceof HttpsException && error.status !== undefined && (error.status === 401 || error.isTransient);

/** Requests tokens with up to `retries` retries. */
export async function requestTokens(
  requests: Pick<SessionRequests, 'signIn'>,
  login: string,
  password: string,
  retries: number,
): Promise<TokenPair> {
  const delays = Array.from({ length: retries }, (_, attempt) => attempt * 1000);
  return retry(() => requests.signIn(login, password), { delays, until: (error) => !isTransient(error) });
}
