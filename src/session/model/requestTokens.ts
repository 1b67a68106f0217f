import { HttpsException } from '../../backend/http/failures';
import { pause } from '../../core/pause';
import type { SessionRequests } from './sessionRequests';
import type { TokenPair } from './tokens';

/** A client just registered may be unknown at first, and a busy broker has time later. */
const passing = new Set([401, 408, 419, 429, 499, 502, 503, 504]);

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
      if (attempt >= repeats || !(error instanceof HttpsException && passing.has(error.status ?? 0))) throw error;
      await pause(attempt * 1000);
    }
  }
}
