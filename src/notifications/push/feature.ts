import { filter, firstValueFrom, race, timer } from 'rxjs';
import { wakeUps } from '../../core/async/wakeUps';
import { ServiceKey } from '../../core/container';
import type { Feature } from '../../core/feature';
import { AuthService } from '../../session/model/authService';
import type { PushService } from './pushService';

/** Milliseconds: the start page loads first. */
const later = 5_000;

/** Retries when the network may be back, because no message arrives without this code. */
const load = (): Promise<typeof import('./startPushes')> => import('./startPushes').catch(() => firstValueFrom(wakeUps).then(load));

/** In the base scope, because some messages arrive before sign-in. */
export const PushServiceKey = new ServiceKey<Promise<PushService | undefined>>('PushService');

export const pushes: Feature = {
  name: 'Pushes',
  register(container) {
    container.singleton(PushServiceKey, async () => {
      // Messages for everybody can wait; those for a user are needed as soon as somebody is signed in.
      const { status } = container.get(AuthService);
      await firstValueFrom(race(status.pipe(filter((each) => each === 'locked' || each === 'authorized')), timer(later)));
      return (await load()).startPushes(container);
    });
  },
  whenStarted: (container) => container.get(PushServiceKey),
  // Not awaited: the code of the service may still be loading.
  whenSignedOut: [(container) => void container.get(PushServiceKey).then((service) => service?.forget())],
};
