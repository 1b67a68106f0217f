import { withTimeout } from '../../core/async/withTimeout';
import { brokerClock } from '../../core/brokerClock';
import { CallFailure, type Reply } from './callFailure';
import type { Call } from './chain';
import { retriesOf } from './request';
import type { uploadForm } from './uploadForm';

export type Fetch = typeof fetch;

const timeLimit = 60_000;
/** For calls that will be retried. Each attempt gets longer, in case the network is slow and not dead. */
const attemptLimit = 10_000;
/** Uploads of pictures take long on a slow network. */
const uploadLimit = 300_000;

const limitOf = ({ request, resends }: Call): number => {
  const isLast = request.requestId === undefined ? resends >= retriesOf(request) : request.isRepeatable?.() === false;
  return isLast ? timeLimit : Math.min(timeLimit, attemptLimit * (resends + 1));
};

async function read(response: Response, call: Call): Promise<Reply> {
  const { status, headers } = response;
  if (response.ok && call.request.answer === 'file') {
    const data = await response.blob();
    return { status, headers, data, size: data.size };
  }
  const text = await response.text();
  const reply = { status, headers, size: text.length };
  if (!text) return { ...reply, data: undefined };
  try {
    return { ...reply, data: JSON.parse(text) };
  } catch (cause) {
    if (response.ok) throw new CallFailure(/^\s*</.test(text) ? 'foreign' : 'unreadable', { reply: { ...reply, data: undefined }, cause });
    return { ...reply, data: undefined };
  }
}

/** The last step of every call: the request itself, with a timeout. */
export const createTransport =
  (fetch: Fetch, upload?: typeof uploadForm) =>
  async (call: Call): Promise<Reply> => {
    const { url, method, headers, body = null } = call;
    const work = async (signal: AbortSignal): Promise<Reply> => {
      try {
        const askedAt = Date.now();
        // The browser's cache would outlive the sign-out.
        const { onProgress, signal: cancelled } = call.request;
        const response =
          upload && onProgress && body instanceof FormData
            ? await upload({ url, method, headers, body, signals: [signal, cancelled], onProgress })
            : await fetch(url, { method, headers, body, signal, cache: 'no-store' });
        brokerClock.adjust(response.headers, askedAt);
        return await read(response, call);
      } catch (cause) {
        throw cause instanceof CallFailure ? cause : new CallFailure('network', { cause });
      }
    };
    const limit = call.request.timeLimit ?? (body instanceof FormData ? uploadLimit : limitOf(call));
    const reply = await withTimeout(Math.min(limit, call.timeLeft?.() ?? limit), work, () => new CallFailure('timeout'));
    if (reply.status < 200 || reply.status > 299) throw new CallFailure('status', { reply });
    return reply;
  };
