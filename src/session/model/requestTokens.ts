import { HttpsException } from '../../backend/http/failures';
import { isPassing } from '../../backend/http/isPassing';
import { pause } from '../../core/pause';
import type { SessionRequests } from './sessionRequests';
import type { TokenPair } from './tokens';

/** A client just registered may be unknown at first. */
const mayEnd = (error: unknown): boolean => error instanceof HttpsException && (error.status === 401 || isPassing(error.status));

/** Signs in; `repeats` says how often it is tried again. */
export async function requestTokens(
  requests: Pick<SessionRequests, 'signIn'>,
  login: string,
  password: string,
  repeats: number,
): Promise<TokenPair> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await requests.signIn(login, password);
    } catch (error) {
      if (attempt >= repeats || !mayEnd(error)) throw error;
      await pause(attempt * 1000);
    }
  }
}
