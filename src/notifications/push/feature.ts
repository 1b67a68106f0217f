import { filter, firstValueFrom, race, timer } from 'rxjs';
import { wakeUps } from '../../backend/hub/wakeUps';
import { ServiceKey } from '../../core/container';
import type { Feature } from '../../core/feature';
import { AuthService } from '../../session/model/authService';
import type { PushService } from './pushService';

/** What the start page has not to wait for. */
const later = 5_000;

/** Without its code no message would come in this run: it is asked for until the line is good enough. */
const load = (): Promise<typeof import('./startPushes')> => import('./startPushes').catch(() => firstValueFrom(wakeUps).then(load));

/** Messages may come before anybody is signed in. */
export const PushServiceKey = new ServiceKey<Promise<PushService | undefined>>('PushService');

export const pushes: Feature = {
  name: 'Pushes',
  register(container) {
    container.singleton(PushServiceKey, async () => {
      // Messages for everybody have time; those for a client are wanted as soon as there is one.
      const { status } = container.get(AuthService);
      await firstValueFrom(race(status.pipe(filter((each) => each === 'locked' || each === 'authorized')), timer(later)));
      return (await load()).startPushes(container);
    });
  },
  whenStarted: (container) => container.get(PushServiceKey),
  // Not awaited: the code of the service may still be loading.
  whenSignedOut: [(container) => void container.get(PushServiceKey).then((service) => service?.forget())],
};
