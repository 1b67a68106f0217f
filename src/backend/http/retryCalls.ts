import { delay } from '../../core/async/delay';
import { jitter } from '../../core/async/jitter';
import type { Logger } from '../../core/log/logger';
import { CallFailure, type Reply } from './callFailure';
import type { Call, Interceptor } from './chain';
import { retriesOf } from './request';

/** A web page in place of data will still be there: from a gateway, or the sign-in page of a public network. */
const isWorthRetry = (failure: unknown): failure is CallFailure =>
  failure instanceof CallFailure && failure.isTransient && failure.kind !== 'foreign';

const isBusy = ({ reply }: CallFailure): boolean => reply?.status === 429 || reply?.status === 503;

const tag = 'RestRetryInterceptor';

/** Retries calls that allow it, with linear backoff. `untilAnswered` retries idempotent changes, `addBearer` calls with an expired token. */
export const retryCalls = (resend: (call: Call) => Promise<Reply>, log: Logger): Interceptor => ({
  async onFailure(failure, call) {
    const { resends, request } = call;
    if (resends >= retriesOf(request) || !isWorthRetry(failure)) throw failure;
    // A busy broker needs time.
    const pauses = resends + (isBusy(failure) && !request.isUrgent ? 1 : 0);
    if (pauses > 0) await delay(jitter(pauses * 1000));
    log.warning(`[${call.url}] Retrying request: attempt number: ${resends}.`, tag);
    try {
      return await resend({ ...call, resends: resends + 1 });
    } catch (error) {
      if (resends === 0) log.warning(`[${call.url}] Request error not resolved after ${retriesOf(request)} retry attempts.`, tag);
      throw error;
    }
  },
});
