import { ServiceKey } from '../../core/container';
import type { Feature } from '../../core/feature';
import type { PushService } from './pushService';

const mostPatience = 3_000;

/** When the page has what it was opened for, and nobody waits for anything. */
const atRest = (): Promise<unknown> =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve, { timeout: mostPatience });
    else setTimeout(resolve, mostPatience / 3);
  });

/** Messages may come before anybody is signed in. */
export const PushServiceKey = new ServiceKey<Promise<PushService | undefined>>('PushService');

export const pushes: Feature = {
  name: 'Pushes',
  register(container) {
    container.singleton(PushServiceKey, async () => {
      await atRest();
      return (await import('./startPushes')).startPushes(container);
    });
  },
};
