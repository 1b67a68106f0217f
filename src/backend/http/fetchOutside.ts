import { Sequencer } from '../../core/async/sequencer';
import { CallFailure } from './callFailure';
import type { Fetch } from './createTransport';

const timeLimit = 10_000;

/** Sends calls one after another. The timeout includes the time in the queue, so that a dead service blocks nothing for good. */
export function oneByOne(fetch: Fetch): Fetch {
  const queue = new Sequencer();
  return (input, init) => {
    const signal = AbortSignal.timeout(timeLimit);
    return queue.run(() => fetch(input, { ...init, signal }));
  };
}

/**
 * For services that no screen waits for: error reports, analytics, text corrections. Browsers open few connections to one
 * address, and the broker needs them. Many users block some of these services: that is no error to report.
 */
export const fetchOutside: Fetch = oneByOne((...request) =>
  fetch(...request).catch((cause: unknown) => {
    throw new CallFailure('network', { cause });
  }),
);
