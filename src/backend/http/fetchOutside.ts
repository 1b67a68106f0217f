import { Sequencer } from '../../core/async/sequencer';
import type { Fetch } from './createTransport';

const timeLimit = 10_000;

/** Sends one call after another. Each has its time, waiting included, so that neither a connection nor a queue is held for ever. */
export function oneByOne(fetch: Fetch): Fetch {
  const queue = new Sequencer();
  return (input, init) => {
    const signal = AbortSignal.timeout(timeLimit);
    return queue.run(() => fetch(input, { ...init, signal }));
  };
}

/**
 * For services that nobody waits for: reports, events, corrected texts. A browser opens few connections to one address,
 * and the broker needs them.
 */
export const fetchOutside: Fetch = oneByOne((...request) => fetch(...request));
