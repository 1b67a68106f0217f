import type { Logger } from '../../core/logger';
import { pause } from '../../core/pause';
import { type Call, CallFailure, type Interceptor, type Reply } from './chain';
import { isPassing } from './isPassing';

const mayEnd = (failure: unknown): boolean =>
  failure instanceof CallFailure && (failure.kind === 'timeout' || (failure.kind === 'status' && isPassing(failure.reply?.status)));

const tag = 'RestRetryInterceptor';

/** Sends calls again that allow it, each time after a longer pause. Nothing else ever goes out twice. */
export const repeat = (resend: (call: Call) => Promise<Reply>, log: Logger): Interceptor => ({
  async onFailure(failure, call) {
    const { resends, request } = call;
    if (resends >= (request.repeats ?? 0) || !mayEnd(failure)) throw failure;
    if (resends > 0) await pause(resends * 1000);
    log.warning(`[${call.url}] Retrying request: attempt number: ${resends}.`, tag);
    try {
      return await resend({ ...call, resends: resends + 1 });
    } catch (error) {
      if (resends === 0) log.warning(`[${call.url}] Request error not resolved after ${request.repeats} retry attempts.`, tag);
      throw error;
    }
  },
});
