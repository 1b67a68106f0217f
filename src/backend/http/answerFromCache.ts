import { type Call, CallFailure, type Interceptor } from './chain';
import type { HttpCache } from './httpCache';

const neverFromCache = new Set([401, 403, 404]);

const isCacheable = ({ method, request }: Call): boolean => method === 'GET' && request.isCacheable === true;

/** Answers from the cache while the entry is fresh. A stale entry still replaces a failed call. */
export const answerFromCache = (cache: HttpCache): Interceptor => ({
  onRequest(call) {
    if (!isCacheable(call)) return undefined;
    const kept = cache.find(call.url);
    if (kept?.isFresh) return kept.reply;
    const tag = kept?.reply.headers.get('ETag');
    if (tag) call.headers.set('If-None-Match', tag);
    return undefined;
  },

  onReply(reply, call) {
    if (isCacheable(call)) cache.keep(call, reply);
  },

  onFailure(failure, call) {
    const status = failure instanceof CallFailure ? failure.reply?.status : undefined;
    const kept = isCacheable(call) && !neverFromCache.has(status ?? 0) ? cache.find(call.url) : undefined;
    if (!kept) throw failure;
    if (status === 304 && failure instanceof CallFailure && failure.reply) cache.revalidate(call, failure.reply);
    return kept.reply;
  },
});
