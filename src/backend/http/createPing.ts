import { withTimeout } from '../../core/async/withTimeout';
import type { Fetch } from './createTransport';
import type { Ping } from './domains';

const timeLimit = 5_000;

/** Measures how long a domain takes to answer. */
export const createPing =
  (fetch: Fetch): Ping =>
  async (domain) => {
    const startedAt = performance.now();
    const ask = async (signal: AbortSignal) => (await fetch(`${domain}/ping`, { signal, cache: 'no-store', credentials: 'omit' })).text();
    const answer = await withTimeout(timeLimit, ask, () => new Error('No answer')).catch(() => undefined);
    return answer === 'pong' ? performance.now() - startedAt : undefined;
  };
