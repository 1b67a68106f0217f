import { HttpsException } from '../../backend/http/failures';
import { isPassing } from '../../backend/http/isPassing';
import { delay } from '../../core/async/delay';
import type { SessionRequests } from './sessionRequests';
import type { TokenPair } from './tokens';

/** A client just registered may be unknown at first. */
const isTransient = (error: unknown): boolean => error instanceof HttpsException && (error.status === 401 || isPassing(error.status));

/** Signs in; `repeats` says how often it is tried again. */
export async function requestTokens(
  requests: Pick<SessionRequests, 'signIn'>,
  login: string,
  password: string,
  retries: number,
): Promise<TokenPair> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await requests.signIn(login, password);
    } catch (error) {
      if (attempt >= retries || !isTransient(error)) throw error;
      await delay(attempt * 1000);
    }
  }
}
