import type { Logger } from '../../core/log/logger';
import { CallFailure } from './callFailure';
import type { Interceptor } from './chain';

const timingTag = 'RestExtraDataCollectorInterceptor';
const tag = 'RestLogInterceptor';

export const measureTime = (log: Logger): Interceptor => {
  const logTime = (startedAt: number, url: string): void =>
    log.debug(() => `[${url}] request duration: ${Math.round(performance.now() - startedAt)} ms`, timingTag);
  return {
    onReply: (_, call) => logTime(call.startedAt, call.url),
    onFailure(failure, call) {
      logTime(call.startedAt, call.url);
      throw failure;
    },
  };
};

/** The logger masks secrets. */
export const logCalls = (log: Logger): Interceptor => ({
  onRequest({ url, method, request, resends, isRenewed }) {
    log.info(() => `[${url}] request: method ${method}, resends ${resends}, renewed ${isRenewed}, data ${log.mask(request.body)}`, tag);
  },
  onReply({ status, size, data }, { url }) {
    log.info(() => `[${url}] response status: ${status}, data length: ${size}`, tag);
    log.debug(() => `[${url}] response data: ${log.mask(data)}`, tag);
  },
  onFailure(failure, { url }) {
    const answer = failure instanceof CallFailure && failure.reply ? log.mask(failure.reply.data) : 'null';
    log.exception(`[${url}] ${failure}: ${answer}`, failure, tag);
    throw failure;
  },
});
