import { delay } from '../../core/async/delay';
import type { Logger } from '../../core/log/logger';
import { type Call, CallFailure, type Interceptor, type Reply } from './chain';
import { isPassing } from './isPassing';
import { retriesOf } from './request';

const isTransient = (failure: unknown): boolean =>
  failure instanceof CallFailure &&
  (failure.kind === 'timeout' || failure.kind === 'network' || (failure.kind === 'status' && isPassing(failure.reply?.status)));

const tag = 'RestRetryInterceptor';

/** Retries calls that allow it, with linear backoff. No other call is ever repeated. */
export const retryCalls = (resend: (call: Call) => Promise<Reply>, log: Logger): Interceptor => ({
  async onFailure(failure, call) {
    const { resends, request } = call;
    if (resends >= retriesOf(request) || !isTransient(failure)) throw failure;
    if (resends > 0) await delay(resends * 1000);
    log.warning(`[${call.url}] Retrying request: attempt number: ${resends}.`, tag);
    try {
      return await resend({ ...call, resends: resends + 1 });
    } catch (error) {
      if (resends === 0) log.warning(`[${call.url}] Request error not resolved after ${retriesOf(request)} retry attempts.`, tag);
      throw error;
    }
  },
});
