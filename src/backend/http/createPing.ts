import { withTimeout } from '../../core/async/withTimeout';
import type { Fetch } from './createTransport';
import type { Ping } from './domains';

const timeLimit = 5_000;

const request = <Result>(fetch: Fetch, domain: string, read: (answer: Response) => Result | Promise<Result>, init?: RequestInit) =>
  withTimeout(
    timeLimit,
    async (signal) => read(await fetch(`${domain}/ping`, { ...init, signal, cache: 'no-store' })),
    () => new Error('No answer'),
  );

/** Measures how long a domain takes to answer. */
export const createPing =
  (fetch: Fetch): Ping =>
  async (domain) => {
    const startedAt = performance.now();
    const answer = await request(fetch, domain, (response) => response.text()).catch(() => '');
    // As plain text or as JSON.
    return /^"?pong"?$/.test(answer.trim()) ? performance.now() - startedAt : undefined;
  };

/** Whether a domain responds at all, even with an error or without leave to read the response. */
export const createReach =
  (fetch: Fetch) =>
  (domain: string): Promise<boolean> =>
    request(fetch, domain, () => true, { mode: 'no-cors' }).catch(() => false);
