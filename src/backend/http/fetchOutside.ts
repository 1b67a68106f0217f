import type { Fetch } from './createTransport';

const timeLimit = 10_000;

/** Sends one call after another. Each has its time, waiting included, so that neither a connection nor a queue is held for ever. */
export function oneByOne(fetch: Fetch): Fetch {
  let last: Promise<unknown> = Promise.resolve();
  return (input, init) => {
    const signal = AbortSignal.timeout(timeLimit);
    const answer = last.then(() => fetch(input, { ...init, signal }));
    last = answer.catch(() => undefined);
    return answer;
  };
}

/**
 * For services that nobody waits for: reports, events, corrected texts. A browser opens few connections to one address,
 * and the broker needs them.
 */
export const fetchOutside: Fetch = oneByOne((...request) => fetch(...request));
