import { withTimeout } from '../../core/async/withTimeout';
import { noAnswer } from '../../core/failures';
import type { Logger } from '../../core/log/logger';
import { CallFailure, type Reply } from './callFailure';
import type { Call, Interceptor } from './chain';
import { BearerFormatFailure, HttpsException, RefreshTokenException } from './failures';
import type { ApiRequest } from './request';
import type { TokenProvider } from './tokenProvider';

const tag = 'RestBearerInterceptor';
const scheme = 'Bearer ';
/** Two attempts to refresh the token. The refresh goes on, and the next call may find a new token. */
const timeLimit = 25_000;

async function tokenFor(bearer: ApiRequest['bearer'], provider: TokenProvider): Promise<string | undefined> {
  if (bearer === 'user') return provider.userToken();
  const userToken = await provider.userToken().catch((error: unknown) => {
    // The session has just ended. This call works without a token.
    if (error instanceof RefreshTokenException) return undefined;
    throw error;
  });
  return userToken ?? provider.deviceToken();
}

/** Adds the token. If the broker refuses it, the token is marked as expired and the call is retried once with a new one. */
export const addBearer = (provider: () => TokenProvider, resend: (call: Call) => Promise<Reply>, log: Logger): Interceptor => ({
  async onRequest({ request: { bearer }, headers }) {
    if (bearer === 'none') return undefined;
    const token = await withTimeout(
      timeLimit,
      () => tokenFor(bearer, provider()),
      () => new HttpsException({ message: noAnswer, cause: new CallFailure('timeout') }),
    ).catch((error: unknown) => {
      if (error instanceof HttpsException) error.isUnsent = true;
      throw error;
    });
    if (!token) throw new BearerFormatFailure();
    headers.set('Authorization', scheme + token);
    return undefined;
  },

  async onFailure(failure, call) {
    const isRefused = failure instanceof CallFailure && failure.reply?.status === 401;
    if (!isRefused || call.request.bearer === 'none' || call.isRenewed) throw failure;
    provider().expire((call.headers.get('Authorization') ?? '').slice(scheme.length));
    log.warning(`[${call.url}] Retrying with bearer renew.`, tag);
    try {
      return await resend({ ...call, isRenewed: true });
    } catch (error) {
      log.warning(`[${call.url}] Request error not resolved after bearer renew.`, tag);
      throw error;
    }
  },
});
